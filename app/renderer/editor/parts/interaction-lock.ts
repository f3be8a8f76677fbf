export type InteractionLock = {
  /** The engine session is not open. */
  interactionLocked?: boolean
  /** Answers the locked buttons; without it they are disabled. */
  onInteractionBlocked?: () => void
}

export const LOCKED_LOOK = 'aria-disabled:cursor-not-allowed aria-disabled:opacity-dim-3'

/** What a button gets over its own properties while it is locked. */
export function lockedButtonOf({ interactionLocked, onInteractionBlocked }: InteractionLock) {
  if (!interactionLocked) return undefined
  return { 'aria-disabled': true, disabled: !onInteractionBlocked, onClick: onInteractionBlocked }
}
