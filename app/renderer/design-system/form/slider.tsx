/*
 * Builds a slider from three parts that callers compose: Slider owns the values and talks to Base
 * UI, while the track and thumbs sit inside it as children. Shape and label reach those children
 * through a context, and colours come from role classes set on the root. The track's fill is
 * repositioned when the range spans zero. Each thumb records its last interaction on its own DOM
 * element, which the focus ring's styles then read.
 */
import { Slider as HeadlessSlider } from '@base-ui/react/slider'
import {
  type ComponentProps,
  createContext,
  type CSSProperties,
  type ReactNode,
  useContext,
  useMemo,
} from 'react'

import { Slot, Slottable, slotted, type SlottedElement } from '../slot.tsx'
import { cn } from '../variants.ts'
import { CHOICE_ROLES, type ChoiceIntent } from './choice-roles.ts'
import { useOptionalField } from './form-field.tsx'

type SliderContextValue = {
  intent: ChoiceIntent
  shape: 'square' | 'rounded'
  /**
   * The slider's aria-label, handed down because the element with the slider role lives in the
   * thumb, not in the root.
   */
  label?: string
}

/**
 * The defaults match Slider's own, so a track or thumb rendered outside a Slider still gets a
 * shape, but no label.
 */
const SliderContext = createContext<SliderContextValue>({ intent: 'main', shape: 'square' })

export type SliderProps = Omit<
  ComponentProps<'div'>,
  'defaultValue' | 'onChange' | 'value' | 'children'
> & {
  /**
   * One entry per thumb. Passing an array is also what makes Base UI report arrays back, which the
   * casts in the change handlers rely on.
   */
  value?: readonly number[]
  defaultValue?: readonly number[]
  min?: number
  max?: number
  step?: number
  onValueChange?: (values: readonly number[]) => void
  /** Called once, when the user lets go or a key has moved the thumb. */
  onValueCommit?: (values: readonly number[]) => void
  name?: string
  disabled?: boolean
  intent?: ChoiceIntent
  shape?: 'square' | 'rounded'
  asChild?: boolean
  /** The track and the thumbs. */
  children?: ReactNode
}

export function Slider({
  id,
  name,
  disabled,
  asChild = false,
  intent = 'main',
  shape = 'square',
  onValueChange,
  onValueCommit,
  className,
  children,
  'aria-label': label,
  'aria-required': isRequired,
  ...rest
}: SliderProps) {
  // Props beat the field through ??, so an explicit disabled={false} keeps the slider enabled
  // inside a disabled field.
  const field = useOptionalField()
  // Memoised so that a new value during a drag does not hand context readers a new object; it
  // changes with intent, shape or label.
  const context = useMemo(() => ({ intent, shape, label }), [intent, shape, label])
  // A function because the same control is needed on two paths: called directly with the children,
  // or passed to Slottable when asChild supplies the outer element.
  const controlOf = (parts: ReactNode) => (
    <HeadlessSlider.Control className="relative flex h-6 w-full touch-none items-center">
      {parts}
    </HeadlessSlider.Control>
  )
  return (
    <SliderContext value={context}>
      <HeadlessSlider.Root
        id={id ?? field.id}
        name={name ?? field.name}
        disabled={disabled ?? field.disabled}
        aria-label={label}
        aria-labelledby={field.labelId}
        aria-describedby={field.description}
        aria-invalid={field.isInvalid}
        aria-required={isRequired ?? field.isRequired}
        onValueChange={(values) => onValueChange?.(values as readonly number[])}
        onValueCommitted={(values) => onValueCommit?.(values as readonly number[])}
        className={cn(
          CHOICE_ROLES[intent],
          'group/slider flex h-6 w-full items-center data-disabled:cursor-not-allowed data-disabled:opacity-dim-3',
          className,
        )}
        render={asChild ? <Slot /> : undefined}
        {...rest}
      >
        {asChild ? (
          <Slottable child={children as SlottedElement}>{controlOf}</Slottable>
        ) : (
          controlOf(children)
        )}
      </HeadlessSlider.Root>
    </SliderContext>
  )
}

/** A value that can fall below zero fills the track from its zero, not from the track's start. */
function fillFromZero({ values, min, max }: HeadlessSlider.Indicator.State): CSSProperties {
  // An empty array counts as zero, which gives a fill of no width.
  const [value = 0] = values
  // Several thumbs, or a range that does not cross zero, keep Base UI's own placement. Past this
  // line min < 0 < max holds, so the division below cannot be by zero.
  if (values.length > 1 || min >= 0 || max <= 0) return {}
  const percent = 100 / (max - min)
  // With value -0.5, min -1 and max 3, percent is 25: the start is (-0.5 + 1) * 25 = 12.5% and the
  // width 12.5%, ending at zero's place, 25%. A positive value starts at zero instead.
  return {
    insetInlineStart: `${(Math.min(0, value) - min) * percent}%`,
    width: `${Math.abs(value) * percent}%`,
  }
}

export type SliderTrackProps = ComponentProps<'div'> & {
  asChild?: boolean
  /** A background that shows along the whole track, whatever the value. */
  gradient?: string
}

export function SliderTrack({
  asChild = false,
  gradient,
  className,
  style,
  children,
  ...rest
}: SliderTrackProps) {
  const { shape } = useContext(SliderContext)
  // With a gradient the fill turns transparent, so the background set on the track shows through
  // along its whole length.
  const range = (
    <HeadlessSlider.Indicator
      className={cn(
        gradient ? 'bg-transparent' : 'bg-role',
        shape === 'rounded' && 'rounded-[2px]',
        className,
      )}
      style={fillFromZero}
    />
  )
  return (
    <HeadlessSlider.Track
      render={asChild ? <Slot /> : undefined}
      className={cn(
        'h-1 w-full bg-on-background/16',
        shape === 'rounded' && 'rounded-full',
        className,
      )}
      style={gradient ? { ...style, background: gradient } : style}
      {...rest}
    >
      {asChild ? <Slottable child={children as SlottedElement}>{() => range}</Slottable> : range}
    </HeadlessSlider.Track>
  )
}

type HeadlessThumbProps = ComponentProps<typeof HeadlessSlider.Thumb>

/**
 * Base UI also accepts functions of state for className and style; here they are narrowed to plain
 * values, and render gives way to asChild. The index prop stays available for sliders with several
 * thumbs.
 */
export type SliderThumbProps = Omit<HeadlessThumbProps, 'className' | 'style' | 'render'> & {
  asChild?: boolean
  className?: string
  style?: CSSProperties
}

/** Remembers what touched the thumb last: a ring after a press would only be in the way. */
function markInteraction(event: { currentTarget: Element; type: string }): void {
  // closest() also matches the element itself, so this works whether the handler sits on the thumb
  // or on something inside it.
  const thumb = event.currentTarget.closest<HTMLElement>('[data-slider-thumb]')
  // Written straight to the DOM, so no render is needed. Just "pointerdown" suppresses the ring; a
  // later key press or blur replaces it and lets the ring return.
  if (thumb) thumb.dataset.interaction = event.type === 'focusout' ? 'blur' : event.type
}

export function SliderThumb({
  asChild,
  className,
  onPointerDown,
  onKeyDown,
  onBlur,
  children,
  'aria-label': label,
  ...rest
}: SliderThumbProps) {
  const context = useContext(SliderContext)
  return (
    <HeadlessSlider.Thumb
      data-slider-thumb=""
      aria-label={label ?? context.label}
      onPointerDown={(event) => {
        // Marked before the caller's handler runs, so that handler already sees the new state.
        markInteraction(event)
        onPointerDown?.(event)
      }}
      onKeyDown={(event) => {
        markInteraction(event)
        onKeyDown?.(event)
      }}
      onBlur={(event) => {
        markInteraction(event)
        onBlur?.(event)
      }}
      className={cn(
        'size-5 rounded-full border border-outline bg-white shadow-small transition-shadow duration-150',
        'group-not-data-disabled/slider:hover:ring-6 group-not-data-disabled/slider:hover:ring-role-container',
        'not-data-[interaction=pointerdown]:has-focus-visible:outline-3 not-data-[interaction=pointerdown]:has-focus-visible:outline-focus',
        className,
      )}
      {...rest}
      {...slotted(asChild, children)}
    />
  )
}
