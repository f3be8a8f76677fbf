import { cn } from '../../design-system/index.ts'

type ClipNumberProps = { number: number; label: string; className?: string }

/** What a clip is called by in its chat: “number 2” is the one that shows a 2. */
export function ClipNumber({ number, label, className }: ClipNumberProps) {
  return (
    <span
      role="img"
      aria-label={label}
      className={cn(
        'grid h-4 min-w-4 place-items-center rounded-full bg-black/60 px-1 text-small font-semibold text-white tabular-nums',
        className,
      )}
    >
      {number}
    </span>
  )
}
