import type { LucideIcon } from 'lucide-react'
import type { KeyboardEventHandler, Ref } from 'react'

type ActionButtonProps = {
  label: string
  /** What a click does, where that isn't its label */
  hint?: string
  icon: LucideIcon
  isPressed?: boolean
  /** Missing where it would change nothing */
  onPress?: () => void
  onKeyDown?: KeyboardEventHandler
  ref?: Ref<HTMLButtonElement>
}

/** One of the small things that may be done with a clip, or with a part of it */
export const ActionButton = ({
  label,
  hint = label,
  icon: Icon,
  isPressed,
  onPress,
  onKeyDown,
  ref,
}: ActionButtonProps) => (
  <button
    ref={ref}
    type="button"
    aria-label={label}
    aria-pressed={isPressed}
    title={hint}
    aria-disabled={!onPress}
    className="focus-ring grid size-7 shrink-0 place-items-center rounded-medium text-on-surface-muted transition-colors hover:text-on-surface aria-disabled:cursor-not-allowed aria-disabled:opacity-dim-3"
    onClick={onPress}
    onKeyDown={onKeyDown}
  >
    <Icon aria-hidden className="size-3.5" />
  </button>
)
