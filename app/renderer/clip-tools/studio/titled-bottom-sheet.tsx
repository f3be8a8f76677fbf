import type { ReactNode } from 'react'

import { BottomSheet } from '../../design-system/index.ts'

type TitledBottomSheetProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  title: string
  aside?: ReactNode
  fitsContent?: boolean
  children: ReactNode
}

export function TitledBottomSheet(props: TitledBottomSheetProps) {
  const { aside, fitsContent = false, children, ...sheet } = props
  return (
    <BottomSheet
      {...sheet}
      className={`max-h-[calc(100dvh-44px)] ${fitsContent ? '' : 'h-[calc(100dvh-44px)]'}`}
    >
      <div className="flex shrink-0 items-center justify-between gap-3 px-4 pt-3 pb-2">
        <p aria-hidden className="truncate text-headline-2">
          {sheet.title}
        </p>
        {aside}
      </div>
      <div className="flex min-h-0 flex-1 flex-col overflow-y-auto">{children}</div>
    </BottomSheet>
  )
}
