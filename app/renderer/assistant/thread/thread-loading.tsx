import { Skeleton } from '../../design-system/index.ts'

export function ThreadLoading() {
  return (
    <div aria-busy className="flex flex-col gap-6">
      <Skeleton className="h-11 w-2/5 self-end rounded-panel" />
      <Lines widths={['95%', '88%', '55%']} />
      <Skeleton className="h-36 w-full rounded-panel" />
      <Skeleton className="h-11 w-1/4 self-end rounded-panel" />
      <Lines widths={['90%', '40%']} />
    </div>
  )
}

function Lines({ widths }: { widths: string[] }) {
  return (
    <div className="flex flex-col gap-3">
      {widths.map((width) => (
        <Skeleton key={width} className="h-4 rounded-full" style={{ width }} />
      ))}
    </div>
  )
}
