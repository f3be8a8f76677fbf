/*
 * Wraps Base UI's popover with the design system's looks, an optional separate anchor and a say in
 * outside presses. The root shares two things downwards: a context with the intent and the anchor
 * element, and a ref into which the mounted content puts its outside-interaction handler. When the
 * headless root wants to change its open state, the root consults that ref first and tells its
 * caller only if the change goes ahead. The content reads the context to place and colour itself,
 * so it and the anchor must be rendered inside the root.
 */
import { Popover as HeadlessPopover } from '@base-ui/react/popover'
import { XIcon } from 'lucide-react'
import {
  type ComponentProps,
  createContext,
  type CSSProperties,
  type ReactNode,
  useContext,
  useMemo,
  useRef,
  useState,
} from 'react'

import { IconButton, type IconButtonProps } from '../button/button.tsx'
import { Slot, slotted } from '../slot.tsx'
import { cn, tv, type VariantProps } from '../variants.ts'
import {
  isKeptOpen,
  OutsideInteractionContext,
  type OutsideInteractionHandler,
  useOutsideInteraction,
} from './outside-interaction.ts'

/**
 * Colour comes from the intent in the default variant, while the other two variants bring their
 * own surface. The compound rules depend on explicit false values: padding is added when inset is
 * false, and the 384px width cap applies when neither the trigger's width nor a boundary sets the
 * width. The extra right padding appears once a descendant carries data-popover-close, leaving
 * room for the close button.
 */
export const popoverContentVariants = tv({
  base: 'focus-ring relative max-h-(--available-height) origin-(--transform-origin) overflow-y-auto p-1 transition-[opacity,scale] duration-150 ease-standard data-ending-style:scale-95 data-ending-style:opacity-0 data-starting-style:scale-95 data-starting-style:opacity-0 motion-reduce:scale-100',
  variants: {
    variant: {
      default: 'rounded-extra-large shadow-medium dark:border dark:border-outline',
      'no-shadow': 'rounded-extra-large border border-outline bg-surface-variant-2 text-on-surface',
      menu: 'rounded-extra-large border border-outline bg-surface-variant-2 text-on-surface shadow-medium',
    },
    intent: {
      none: '',
      surface: 'bg-surface text-on-surface',
      main: 'role-main bg-role-container text-on-role-container',
      support: 'role-support bg-role-container text-on-role-container',
      accent: 'role-accent bg-role-container text-on-role-container',
      basic: 'role-basic bg-role-container text-on-role-container',
      success: 'role-success bg-role-container text-on-role-container',
      alert: 'role-alert bg-role-container text-on-role-container',
      danger: 'role-error bg-role-container text-on-role-container',
      info: 'role-info bg-role-container text-on-role-container',
      neutral: 'role-neutral bg-role-container text-on-role-container',
    },
    matchTriggerWidth: { true: 'w-(--anchor-width)', false: '' },
    hasBoundary: { true: 'max-w-(--available-width)', false: '' },
    inset: { true: 'overflow-hidden p-0', false: '' },
  },
  compoundVariants: [
    {
      variant: 'default',
      inset: false,
      class: 'p-4 has-data-popover-close:pr-10',
    },
    { variant: 'menu', inset: false, class: 'p-3' },
    { matchTriggerWidth: false, hasBoundary: false, class: 'max-w-[min(384px,100vw)]' },
  ],
})

export type PopoverIntent = NonNullable<VariantProps<typeof popoverContentVariants>['intent']>

type PopoverContextValue = {
  intent: PopoverIntent
  /**
   * Null until an anchor element mounts, and again after it unmounts; the headless popover then
   * uses its trigger.
   */
  anchor: Element | null
  setAnchor: (anchor: Element | null) => void
}

const PopoverContext = createContext<PopoverContextValue | undefined>(undefined)

export function usePopover(): PopoverContextValue {
  const context = useContext(PopoverContext)
  // Fails at once for a part rendered outside the root, instead of letting it run without an
  // intent or a way to set the anchor.
  if (!context) throw new Error('usePopover must be used within a Popover provider')
  return context
}

export type PopoverProps = {
  intent?: PopoverIntent
  modal?: boolean
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
  children?: ReactNode
}

export function Popover({
  intent = 'surface',
  modal = false,
  onOpenChange,
  children,
  ...rest
}: PopoverProps) {
  // State rather than a ref, because the content has to render again and reposition when the
  // anchor element arrives or goes.
  const [anchor, setAnchor] = useState<Element | null>(null)
  const context = useMemo(() => ({ intent, anchor, setAnchor }), [intent, anchor])
  // A ref suffices here, since the handler is read at the moment of the event; replacing it need
  // not render the root again.
  const outsideInteraction = useRef<OutsideInteractionHandler>(undefined)
  return (
    <PopoverContext value={context}>
      <OutsideInteractionContext value={outsideInteraction}>
        <HeadlessPopover.Root
          modal={modal}
          onOpenChange={(next, details) => {
            // isKeptOpen has already cancelled the headless change when it returns true, so the
            // caller must not hear of it either, or a controlled popover would close anyway. Other
            // reasons, such as Escape or the trigger, return false and are passed on. No
            // layersAbove is given, so the content's handler alone decides.
            if (!isKeptOpen(details, outsideInteraction.current)) onOpenChange?.(next)
          }}
          {...rest}
        >
          {children}
        </HeadlessPopover.Root>
      </OutsideInteractionContext>
    </PopoverContext>
  )
}

export type PopoverTriggerProps = ComponentProps<'button'> & { asChild?: boolean }

/**
 * With asChild the single child becomes the rendered element, so it must be a React element that
 * accepts the trigger's props; plain text works only without it.
 */
export function PopoverTrigger({ asChild = false, children, ...rest }: PopoverTriggerProps) {
  return <HeadlessPopover.Trigger {...slotted(asChild, children)} {...rest} />
}

/** Places the popover beside this element instead of its trigger. */
export function PopoverAnchor({ asChild, ...rest }: ComponentProps<'div'> & { asChild?: boolean }) {
  // The setter doubles as the ref callback: React calls it with the element on mount and with null
  // on unmount, which returns the popover to its trigger.
  const { setAnchor } = usePopover()
  const Frame = asChild ? Slot : 'div'
  return <Frame ref={setAnchor} {...rest} />
}

export const PopoverPortal = HeadlessPopover.Portal

type PositionerProps = ComponentProps<typeof HeadlessPopover.Positioner>
type PopupProps = ComponentProps<typeof HeadlessPopover.Popup>

export type PopoverContentProps = Omit<PopupProps, 'className' | 'style' | 'render'> &
  Pick<
    PositionerProps,
    | 'side'
    | 'align'
    | 'sideOffset'
    | 'alignOffset'
    | 'arrowPadding'
    | 'collisionPadding'
    | 'collisionBoundary'
  > & {
    /**
     * Base UI also accepts functions of the popup's state for className and style. Plain values
     * are required here because the class is merged by popoverContentVariants.
     */
    className?: string
    style?: CSSProperties
    variant?: VariantProps<typeof popoverContentVariants>['variant']
    /**
     * Picks the stacking layer, z-popover or z-dropdown; the look does not change.
     */
    elevation?: 'popover' | 'dropdown'
    avoidCollisions?: boolean
    /** `always` keeps the panel in view after its trigger has scrolled away. */
    sticky?: 'partial' | 'always'
    /**
     * Hides the panel by CSS while its anchor is out of view; it stays mounted and open.
     */
    hideWhenDetached?: boolean
    matchTriggerWidth?: boolean
    /** The content reaches the panel's edges. */
    inset?: boolean
    asChild?: boolean
    onInteractOutside?: OutsideInteractionHandler
  }

/**
 * Turns off both flipping to another side and shifting along the edge, so the panel stays where
 * side and align put it even if it overflows.
 */
const NO_AVOIDANCE = { side: 'none', align: 'none' } as const

export function PopoverContent({
  side = 'bottom',
  align = 'center',
  sideOffset = 8,
  alignOffset,
  arrowPadding = 16,
  avoidCollisions = true,
  collisionPadding = 0,
  collisionBoundary,
  sticky = 'partial',
  hideWhenDetached = false,
  asChild = false,
  matchTriggerWidth = false,
  inset = false,
  elevation = 'popover',
  variant = 'default',
  onInteractOutside,
  className,
  children,
  ...rest
}: PopoverContentProps) {
  const { intent, anchor } = usePopover()
  // Registers the handler for as long as this content is mounted. Afterwards the ref is empty and
  // outside presses close the popover as usual.
  useOutsideInteraction(onInteractOutside)
  // The variant call gets none as intent outside the default variant, so that intent colours do
  // not compete with the variant's own surface. A boundary counts as present as soon as it is not
  // undefined, which limits the width to the space available.
  return (
    <HeadlessPopover.Positioner
      anchor={anchor ?? undefined}
      side={side}
      align={align}
      sideOffset={sideOffset}
      alignOffset={alignOffset}
      arrowPadding={arrowPadding}
      collisionAvoidance={avoidCollisions ? undefined : NO_AVOIDANCE}
      collisionPadding={collisionPadding}
      collisionBoundary={collisionBoundary}
      sticky={sticky === 'always'}
      className={cn(
        elevation === 'popover' ? 'z-popover' : 'z-dropdown',
        hideWhenDetached && 'data-anchor-hidden:invisible',
      )}
    >
      <HeadlessPopover.Popup
        data-popover=""
        className={popoverContentVariants({
          variant,
          intent: variant === 'default' ? intent : 'none',
          matchTriggerWidth,
          hasBoundary: collisionBoundary !== undefined,
          inset,
          className,
        })}
        {...slotted(asChild, children)}
        {...rest}
      />
    </HeadlessPopover.Positioner>
  )
}

/**
 * Remaining props go to the IconButton, which the headless close part uses as its element. The
 * button is positioned against the popup, whose base class is relative, and its data-popover-close
 * mark is what the popup's padding rule looks for.
 */
export function PopoverCloseButton({ className, ...rest }: Omit<IconButtonProps, 'children'>) {
  return (
    <HeadlessPopover.Close
      render={
        <IconButton
          data-popover-close=""
          size="sm"
          variant="ghost"
          intent="neutral"
          className={cn('absolute top-2 right-2', className)}
          {...rest}
        >
          <XIcon />
        </IconButton>
      }
    />
  )
}
