/*
 * Edits a font size by typing, by steps of one, or from a list of presets that opens while the
 * field has focus. Enter, Escape and the presets all go through `leaveWith`, which blurs the
 * field; the blur handler `commit` then reads the final text, closes the list and calls `onChange`
 * if the size differs. The step buttons call `onChange` directly.
 */
import { MinusIcon, PlusIcon } from 'lucide-react'
import { type MouseEvent, useRef, useState } from 'react'

import {
  cn,
  Popover,
  PopoverAnchor,
  PopoverContent,
  PopoverPortal,
} from '../../../design-system/index.ts'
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
  // Pressing the mouse would otherwise move the focus, and the blur would commit and close the
  // list before the click arrived.
  event.preventDefault()
}

type NumberStepperProps = {
  value: number | 'mixed' | undefined
  onChange: (value: number) => void
  ariaLabel: string
  compact?: boolean
  className?: string
}

export function NumberStepper(props: NumberStepperProps) {
  const { value, onChange, ariaLabel, compact, className } = props
  // A mixed or absent size steps from 24, so the plus button gives 25.
  const size = clampFontSize(typeof value === 'number' ? value : ASSUMED_SIZE)
  const shownText = value === 'mixed' ? mixedValuePlaceholder : formatStepperValue(size)
  // Typed text counts only over the shown text it was typed on. If the size goes from 24 to 25
  // meanwhile, the text no longer matches and the new size is shown.
  const [typed, setTyped] = useState<{ over: string; text: string }>()
  const [isListing, setListing] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  // Keys and presets leave the field before its new text is drawn.
  const leavingWith = useRef<string>(undefined)
  const text = typed?.over === shownText ? typed.text : shownText

  function leaveWith(finalText: string): void {
    // Has to be set before `blur()`, which runs `commit` before it returns; state set here would
    // not reach that `commit`.
    leavingWith.current = finalText
    field.current?.blur()
  }

  function commit(): void {
    const number = Number.parseFloat(leavingWith.current ?? text)
    leavingWith.current = undefined
    setTyped(undefined)
    setListing(false)
    // Compared with `value` and not `size`, so that 24 typed over a mixed selection is applied
    // although it equals the assumed size. Empty text parses to `NaN` and changes nothing.
    if (!Number.isNaN(number) && clampFontSize(number) !== value) onChange(clampFontSize(number))
  }

  const stepButton = (step: 1 | -1) => (
    <ToolbarButton
      aria-label={`${ariaLabel} ${step > 0 ? '+' : '−'}`}
      className="min-w-6 px-0 [&_svg]:size-3.5"
      disabled={step > 0 ? size >= fontSizeMax : size <= fontSizeMin}
      onMouseDown={keepFocus}
      onClick={() => onChange(clampFontSize(size + step))}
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
          className,
        )}
      >
        {stepButton(-1)}
        <input
          ref={field}
          aria-label={ariaLabel}
          inputMode="decimal"
          autoComplete="off"
          className={cn(
            'h-7 w-10 min-w-0 grow rounded-medium text-center tabular-nums outline-none focus:bg-on-surface/6',
            compact ? 'text-caption font-medium' : 'text-body-2',
          )}
          value={text}
          onChange={({ target }) =>
            setTyped({ over: shownText, text: sanitizeStepperInput(target.value) })
          }
          onFocus={({ currentTarget }) => {
            currentTarget.select()
            setListing(true)
          }}
          onBlur={commit}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' && event.key !== 'Escape') return
            event.preventDefault()
            // Escape also passes through `commit`, but with the text shown before typing, so over
            // a size of 24 a typed 50 is dropped.
            leaveWith(event.key === 'Enter' ? text : shownText)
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
              type="button"
              tabIndex={-1}
              aria-pressed={preset === size}
              className="block h-7 w-full cursor-pointer rounded-large text-body-2 tabular-nums hover:bg-on-surface/6 aria-pressed:bg-main-container aria-pressed:text-on-main-container"
              onClick={() => leaveWith(String(preset))}
            >
              {preset}
            </button>
          ))}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
