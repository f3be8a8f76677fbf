import {
  cn,
  IconButton,
  type IconButtonProps,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../../../design-system/index.ts'

export type ControlButtonProps = IconButtonProps & { label: string; tooltip?: string }

/** A small button whose tooltip also shows while it is disabled. */
export function ControlButton({ label, tooltip = label, className, ...rest }: ControlButtonProps) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>
        <span className="inline-flex">
          <IconButton
            variant="ghost"
            intent="neutral"
            size="sm"
            aria-label={label}
            className={cn('size-8 min-w-8 rounded-large', className)}
            {...rest}
          />
        </span>
      </TooltipTrigger>
      <TooltipContent>{tooltip}</TooltipContent>
    </Tooltip>
  )
}

/** The switch in a row's header, which stands out while it keeps the row from the video. */
export function RowToggle({ isOff, ...rest }: ControlButtonProps & { isOff: boolean }) {
  return (
    <ControlButton
      intent={isOff ? 'main' : 'basic'}
      className="size-5 min-w-5 rounded-medium toggled:not-hover:bg-transparent [&_svg]:size-3.5"
      {...rest}
    />
  )
}
