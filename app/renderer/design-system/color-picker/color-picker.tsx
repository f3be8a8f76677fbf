/*
 * Lets the user choose a colour by dragging over an area of saturation and value, moving along a
 * hue strip, or typing channels or a hex text. The choice is held as hue, saturation and value,
 * while the parent receives only hex text. Each way in ends in one function that stores the colour
 * and reports the change. Completion is reported apart from that: for a drag when the pointer is
 * released or cancelled, for a key press or a valid entry at once.
 */
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'

import { TextField } from '../text-input/text-field.tsx'
import { cn } from '../variants.ts'
import {
  type Hsv,
  hsvToRgb,
  parseHexColor,
  parsePickerColor,
  type Rgb,
  rgbToHsv,
  toHexColor,
} from './colors.ts'

const BLACK: Rgb = { r: 0, g: 0, b: 0 }
/**
 * The share of the full range that one arrow press covers: 0.02 of saturation or value, 7.2
 * degrees of hue.
 */
const KEY_STEP = 0.02
const ALL_HUES =
  'linear-gradient(to right, #f00, #ff0 17%, #0f0 33%, #0ff 50%, #00f 67%, #f0f 83%, #f00)'

const fraction = (value: number) => Math.min(Math.max(value, 0), 1)
const hexOf = (color: Hsv) => toHexColor(hsvToRgb(color))

export type ColorPickerProps = {
  value: string
  /** Called with every change while the user drags or types. */
  onChange: (hex: string) => void
  /** Called once when a gesture ends. */
  onChangeComplete?: (hex: string) => void
  showInputs?: boolean
  className?: string
}

export function ColorPicker({
  value,
  onChange,
  onChangeComplete,
  showInputs = true,
  className,
}: ColorPickerProps) {
  const { t } = useTranslation('common')
  // A value that cannot be read starts the picker as black with hue 0.
  const [color, setColor] = useState(() => rgbToHsv(parsePickerColor(value) ?? BLACK, 0))
  const [lastValue, setLastValue] = useState(value)
  // State is adjusted while rendering when the parent passes a new value. Storing that value ends
  // the repetition; otherwise each render would set state again.
  if (value !== lastValue) {
    setLastValue(value)
    const parsed = parsePickerColor(value)
    // A grey of the picker's own making comes back without its hue, which must not be lost.
    if (parsed && toHexColor(parsed) !== hexOf(color)) setColor(rgbToHsv(parsed, color.h))
  }

  // A drag's last move and its end often arrive together, before the picker is drawn again.
  const latestColor = useRef(color)
  // Covers colours that arrive through the value prop, which do not pass through choose.
  useLayoutEffect(() => {
    latestColor.current = color
  }, [color])

  // The ref is written at once because the new state is visible only after the next render, and a
  // release before that reads the ref.
  function choose(next: Hsv): void {
    latestColor.current = next
    setColor(next)
    onChange(hexOf(next))
  }

  function chooseAndComplete(next: Hsv): void {
    choose(next)
    onChangeComplete?.(hexOf(next))
  }

  const complete = () => onChangeComplete?.(hexOf(latestColor.current))
  const pureHue = `hsl(${color.h} 100% 50%)`

  return (
    <div className={cn('flex w-52 flex-col gap-2', className)}>
      <DragArea
        label={t('accessibility.color_area')}
        max={100}
        now={Math.round(color.s * 100)}
        text={hexOf(color)}
        className="min-h-32 flex-1 cursor-crosshair"
        background={`linear-gradient(to top, #000, transparent), linear-gradient(to right, #fff, transparent), ${pureHue}`}
        thumb={{ x: color.s, y: 1 - color.v, fill: hexOf(color) }}
        onDrag={(x, y) => choose({ ...color, s: x, v: 1 - y })}
        onDragEnd={complete}
        onStep={(x, y) =>
          chooseAndComplete({
            ...color,
            s: fraction(color.s + x * KEY_STEP),
            v: fraction(color.v + y * KEY_STEP),
          })
        }
      />
      <DragArea
        label={t('accessibility.hue')}
        max={360}
        now={Math.round(color.h)}
        className="h-6 cursor-ew-resize"
        background={ALL_HUES}
        thumb={{ x: color.h / 360, y: 0.5, fill: pureHue }}
        isHorizontal
        onDrag={(x) => choose({ ...color, h: x * 360 })}
        onDragEnd={complete}
        onStep={(x) => {
          // The strip stops at its ends and does not wrap: from 356.4 degrees a step right gives
          // 0.99 + 0.02, clamped to 1, so 360.
          chooseAndComplete({ ...color, h: fraction(color.h / 360 + x * KEY_STEP) * 360 })
        }}
      />
      {showInputs && <ColorInputs color={color} onChoose={chooseAndComplete} />}
    </div>
  )
}

/**
 * Up counts as positive, as value grows upwards, although screen coordinates grow downwards.
 */
const ARROWS: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}

/**
 * The label, now, max and text only describe the slider to assistive technology; the marker is
 * placed by thumb, in fractions of the area.
 */
type DragAreaProps = {
  label: string
  now: number
  max: number
  text?: string
  className: string
  background: string
  thumb: { x: number; y: number; fill: string }
  isHorizontal?: boolean
  /** The pointer's place as fractions of the area, from its top left corner. */
  onDrag: (x: number, y: number) => void
  onDragEnd: () => void
  /**
   * Receives -1, 0 or 1 for each axis; the caller decides how far a step goes.
   */
  onStep: (x: number, y: number) => void
}

function DragArea({
  label,
  now,
  max,
  text,
  className,
  background,
  thumb,
  isHorizontal = false,
  onDrag,
  onDragEnd,
  onStep,
}: DragAreaProps) {
  const [isDragging, setDragging] = useState(false)

  // In a box that starts at 100 and is 200 wide, a pointer at 150 gives 0.25 and one at 400 is
  // clamped to 1. A box without size gives 0 instead of a division by zero.
  function follow(event: PointerEvent<HTMLDivElement>): void {
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect()
    onDrag(
      width > 0 ? fraction((event.clientX - left) / width) : 0,
      height > 0 ? fraction((event.clientY - top) / height) : 0,
    )
  }

  // Release and cancel both lead here, and the check ignores a release whose press did not start
  // on this area.
  function endDrag(): void {
    if (!isDragging) return
    setDragging(false)
    onDragEnd()
  }

  function handleKey(event: KeyboardEvent): void {
    const step = ARROWS[event.key]
    // The hue strip leaves up and down alone, so they keep their normal effect of scrolling the
    // page.
    if (!step || (isHorizontal && step[1] !== 0)) return
    event.preventDefault()
    onStep(...step)
  }

  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={max}
      aria-valuenow={now}
      aria-valuetext={text}
      className={cn('focus-ring relative touch-none rounded-large', className)}
      style={{ background }}
      onPointerDown={(event) => {
        // Capture keeps moves and the release coming to this element after the pointer has left
        // it; without it a drag could end outside unnoticed.
        event.currentTarget.setPointerCapture(event.pointerId)
        setDragging(true)
        // A press alone already picks the colour under the pointer.
        follow(event)
      }}
      onPointerMove={(event) => {
        if (isDragging) follow(event)
      }}
      onPointerUp={endDrag}
      onPointerCancel={endDrag}
      onKeyDown={handleKey}
    >
      <span
        className="pointer-events-none absolute size-4 -translate-1/2 rounded-full border-2 border-white shadow-small ring-1 ring-black/15"
        style={{ left: `${thumb.x * 100}%`, top: `${thumb.y * 100}%`, background: thumb.fill }}
      />
    </div>
  )
}

function ColorInputs({ color, onChoose }: { color: Hsv; onChoose: (color: Hsv) => void }) {
  // Text that is not a full colour yet; while undefined, the field shows the current colour.
  const [hexDraft, setHexDraft] = useState<string>()
  const rgb = hsvToRgb(color)

  function chooseRgb(next: Rgb): void {
    setHexDraft(undefined)
    // Equal channels make a grey, which takes over the current hue so that the strip does not
    // jump.
    onChoose(rgbToHsv(next, color.h))
  }

  function typeChannel(channel: keyof Rgb, text: string): void {
    // Empty text counts as 0 and 12.6 becomes 13; the limit below turns 300 into 255.
    const typed = Math.round(Number(text) || 0)
    chooseRgb({ ...rgb, [channel]: Math.min(Math.max(typed, 0), 255) })
  }

  function typeHex(text: string): void {
    const typed = parseHexColor(text)
    if (typed) chooseRgb(typed)
    else setHexDraft(text.toUpperCase())
  }

  return (
    <div className="flex gap-1">
      {(['r', 'g', 'b'] as const).map((channel) => (
        <CaptionedInput key={channel} caption={channel.toUpperCase()} className="min-w-0 flex-1">
          {(id) => (
            <TextField
              id={id}
              type="number"
              min={0}
              max={255}
              inputSize="sm"
              className={INPUT}
              value={rgb[channel]}
              onValueChange={(text) => typeChannel(channel, text)}
            />
          )}
        </CaptionedInput>
      ))}
      <CaptionedInput caption="HEX" className="w-20">
        {(id) => (
          <TextField
            id={id}
            inputSize="sm"
            className={INPUT}
            value={hexDraft ?? hexOf(color)}
            onValueChange={typeHex}
            onBlur={() => setHexDraft(undefined)}
          />
        )}
      </CaptionedInput>
    </div>
  )
}

/**
 * Read only when the inputs are rendered, after the module has loaded, so it may stand below its
 * use.
 */
const INPUT =
  'h-8 [appearance:textfield] px-1 text-center text-caption tabular-nums md:text-caption [&::-webkit-inner-spin-button]:hidden'

function CaptionedInput({
  caption,
  className,
  children,
}: {
  caption: string
  className: string
  children: (id: string) => ReactNode
}) {
  // Ties the caption to its field, and stays unique when several pickers share a page.
  const id = useId()
  return (
    <div className={cn('flex flex-col items-center gap-1', className)}>
      <label htmlFor={id} className="text-small text-on-surface-muted">
        {caption}
      </label>
      {children(id)}
    </div>
  )
}
