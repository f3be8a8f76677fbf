/*
 * Edits one font size by typing, by steps of one or by choosing a preset, all through a single
 * live edit. Each way hands over a text, which is read and clamped by the same helper, so none can
 * bring in a size outside the limits. The edit is settled when the field loses focus or right
 * after a step. The preset list is open just while the field has focus, which is why the buttons
 * and the list must not take the focus away.
 */
import { MinusIcon, PlusIcon } from 'lucide-react'
import { type MouseEvent, useRef, useState } from 'react'

import {
  cn,
  Popover,
  PopoverAnchor,
  PopoverContent,
  PopoverPortal,
} from '../../design-system/index.ts'
import { type EditingProps, useLiveEdit } from './live-edit.ts'
import {
  clampFontSize,
  fontSizeMax,
  fontSizeMin,
  formatStepperValue,
  mixedValuePlaceholder,
  sanitizeStepperInput,
} from './number-texts.ts'
import { ToolbarButton } from './toolbar-parts.tsx'

const ASSUMED_SIZE = 24
const fontSizePresets = [
  8, 10, 12, 13, 14, 16, 18, 20, 24, 28, 32, 36, 40, 48, 56, 64, 72, 80, 96, 112, 128, 144, 160,
  180, 200,
]

/** For `onMouseDown` of a button that must leave the caret where it is. */
function keepFocus(event: MouseEvent): void {
  // Cancelling the press stops the focus from moving, while the click that follows still arrives.
  event.preventDefault()
}

/** The list is only as high as its place once it has been placed, a frame after it appears. */
function centreInList(row: HTMLElement | null) {
  // React calls the returned function when the row goes, so a list that closes within the frame is
  // not measured.
  const frame = requestAnimationFrame(() => {
    const list = row?.offsetParent
    // A row 28 high at offset 300 in a list 200 high scrolls to 300 - 86 = 214. The browser takes
    // a negative result as 0, so the first rows just stay at the top.
    if (list) list.scrollTop = row.offsetTop - (list.clientHeight - row.offsetHeight) / 2
  })
  return () => cancelAnimationFrame(frame)
}

/**
 * On a tie the smaller preset wins, because only a strictly shorter distance replaces the one
 * held: 22 lies 2 from both 20 and 24 and gives 20.
 */
function nearestPresetOf(size: number): number {
  const distanceOf = (preset: number) => Math.abs(preset - size)
  return fontSizePresets.reduce((a, b) => (distanceOf(b) < distanceOf(a) ? b : a))
}

/**
 * Reads as far as the text is a number: "12." gives 12, and "3" gives the lower limit 8. An empty
 * text or a lone "." gives undefined.
 */
function sizeOf(text: string): number | undefined {
  const number = Number.parseFloat(text)
  return Number.isNaN(number) ? undefined : clampFontSize(number)
}

/**
 * `'mixed'` is shown as a dash, whereas `undefined` is shown as the assumed size.
 */
type NumberStepperProps = Omit<EditingProps<number>, 'value'> & {
  value: number | 'mixed' | undefined
  ariaLabel: string
  compact?: boolean
}

export function NumberStepper({ value, ariaLabel, compact, ...editing }: NumberStepperProps) {
  const size = clampFontSize(typeof value === 'number' ? value : ASSUMED_SIZE)
  const shownText = value === 'mixed' ? mixedValuePlaceholder : formatStepperValue(size)
  // Any size is a change where there is no single one.
  const current = typeof value === 'number' ? value : Number.NaN
  // The edit carries the text beside the number, since "12." and "12" are one size but must look
  // different while being typed.
  const live = useLiveEdit<number, string>({ ...editing, value: current })
  const [isListing, setListing] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  const nearestPreset = nearestPresetOf(size)

  const type = (text: string) => live.change(text, sizeOf(text))

  function stepBy(step: number): void {
    // Counts from the text in the field, and from `size` if that holds no number: "12.5" becomes
    // 13.5, and a mixed value goes from 24 to 25. It settles here because the press leaves the
    // focus alone, so no blur would do it.
    type(String((sizeOf(live.shown ?? '') ?? size) + step))
    live.settle()
  }

  // The limits are tested against the size that came in as a prop, not against the text being
  // typed.
  const stepButton = (step: 1 | -1) => (
    <ToolbarButton
      aria-label={`${ariaLabel} ${step > 0 ? '+' : '−'}`}
      className="min-w-6 px-0 [&_svg]:size-3.5"
      disabled={step > 0 ? size >= fontSizeMax : size <= fontSizeMin}
      onMouseDown={keepFocus}
      onClick={() => stepBy(step)}
    >
      {step > 0 ? <PlusIcon /> : <MinusIcon />}
    </ToolbarButton>
  )

  return (
    <Popover open={isListing}>
      <PopoverAnchor
        className={cn(
          'flex shrink-0 items-center',
          !compact && 'h-8 rounded-large border border-outline-field px-px',
        )}
      >
        {stepButton(-1)}
        <input
          ref={field}
          aria-label={ariaLabel}
          inputMode="decimal"
          autoComplete="off"
          className={cn(
            'h-7 w-10 min-w-0 grow rounded-medium text-center tabular-nums outline-none focus:bg-wash/6',
            compact ? 'text-caption font-medium' : 'text-body-2',
          )}
          value={live.shown ?? shownText}
          onChange={({ target }) => type(sanitizeStepperInput(target.value))}
          onFocus={({ currentTarget }) => {
            // With the old text selected, the first key typed replaces it.
            currentTarget.select()
            setListing(true)
          }}
          onBlur={() => {
            setListing(false)
            live.settle()
          }}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' && event.key !== 'Escape') return
            event.preventDefault()
            // The revert has to come before the blur, whose handler settles whatever the edit
            // still holds. Enter skips it and so keeps the text.
            if (event.key === 'Escape') live.revert()
            event.currentTarget.blur()
          }}
        />
        {stepButton(1)}
      </PopoverAnchor>
      <PopoverPortal>
        <PopoverContent
          aria-label={ariaLabel}
          sideOffset={4}
          collisionPadding={8}
          initialFocus={false}
          finalFocus={false}
          className="max-h-[min(528px,var(--available-height))] w-20 p-1"
          onMouseDown={keepFocus}
        >
          {fontSizePresets.map((preset) => (
            <button
              key={preset}
              ref={preset === nearestPreset ? centreInList : undefined}
              type="button"
              tabIndex={-1}
              aria-pressed={preset === size}
              className="block h-7 w-full cursor-pointer rounded-large text-body-2 tabular-nums hover:bg-wash/6 aria-pressed:bg-main-container aria-pressed:text-on-main-container"
              onClick={() => {
                type(String(preset))
                // The press left the focus in the field, so this blur is what closes the list and
                // settles the chosen size.
                field.current?.blur()
              }}
            >
              {preset}
            </button>
          ))}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
