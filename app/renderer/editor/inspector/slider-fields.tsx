/*
 * Draws a slider with its figure, either as plain text or as a text field that edits the same
 * value. Both fields keep the value in a live edit, which a drag changes and the slider's commit
 * settles. Where text can be typed too, dragged numbers and typed texts share that one edit, and
 * the type of the shown value tells which of the two came last.
 */
import { Slider, SliderThumb, SliderTrack, TextField } from '../../design-system/index.ts'
import { type EditingProps, useLiveEdit } from './live-edit.ts'
import { formatSliderValue, parseNumberInput } from './number-texts.ts'

type LiveSliderProps = {
  label: string
  value: number
  min: number
  max: number
  step: number
  disabled?: boolean
  onChange: (value: number) => void
  onCommit: () => void
}

function LiveSlider({ label, value, min, max, step, disabled, ...events }: LiveSliderProps) {
  // The kit's slider needs a range, even where there is nothing to choose.
  const hasRange = max > min

  // With a step of 1 and a value of 2.4, a reported 2 is only 0.4 away and is dropped, while 3 is
  // 0.6 away and passes. Without this, touching the thumb would already change a value that lies
  // off the steps.
  function change(next: number): void {
    // A press on the thumb alone brings a value between two steps to the nearer one.
    if (Math.abs(next - value) >= step / 2) events.onChange(next)
  }

  // Where `max` does not exceed `min`, the slider gets `min + step` as its end and is disabled, so
  // that end cannot be chosen. The change handler accepts a single number as well as a list, and
  // keeps the present value if the list is empty.
  return (
    <Slider
      aria-label={label}
      shape="rounded"
      className="px-2"
      value={[value]}
      min={min}
      max={hasRange ? max : min + step}
      step={step}
      disabled={disabled || !hasRange}
      onValueChange={(values) => change([values].flat()[0] ?? value)}
      onValueCommit={events.onCommit}
    >
      <SliderTrack />
      <SliderThumb className="size-4" />
    </Slider>
  )
}

type SliderFieldProps = EditingProps<number> & {
  label: string
  min?: number
  max?: number
  step?: number
  format?: (value: number) => string
  disabled?: boolean
}

export function SliderField(props: SliderFieldProps) {
  const { label, min = 0, max = 100, step = 1, format, disabled, ...editing } = props
  const live = useLiveEdit(editing)
  // A dragged 0 must count as shown, hence the test for a missing value and not for a falsy one.
  const shown = live.shown ?? editing.value
  // Takes the decimals from the size of the step: 1 and 10 give none, 0.1 gives one, and 0.05 has
  // a logarithm of about -1.3, which floors to -2 and gives two. The step must be above zero.
  const decimals = Math.max(0, -Math.floor(Math.log10(step)))
  return (
    <div className="flex min-w-0 flex-col">
      <div className="flex h-6 items-center justify-between gap-2 text-caption">
        <span className="truncate font-medium text-on-surface-muted">{label}</span>
        <span
          className={`min-w-10 shrink-0 rounded-medium bg-wash/6 px-1.5 py-0.5 text-center tabular-nums ${disabled ? 'text-on-surface-muted' : ''}`}
        >
          {format ? format(shown) : shown.toFixed(decimals)}
        </span>
      </div>
      <LiveSlider
        {...{ label, min, max, step, disabled }}
        value={shown}
        onChange={(value) => live.change(value, value)}
        onCommit={live.settle}
      />
    </div>
  )
}

type SliderInputFieldProps = EditingProps<number> & {
  label: string
  min: number
  max: number
  step?: number
  suffix?: string
}

export function SliderInputField(props: SliderInputFieldProps) {
  const { label, min, max, step = 1, suffix = '', ...editing } = props
  // A string here is what someone typed, a number is what the slider reported.
  const live = useLiveEdit<number, number | string>(editing)

  // A number outside the range is refused and not clamped: with a `max` of 100, "150" gives
  // undefined. The suffix may be there or not, so "50%" and "50" read alike where it is "%".
  function numberOf(text: string): number | undefined {
    const number = parseNumberInput(text.replace(suffix, ''))
    return number !== undefined && number >= min && number <= max ? number : undefined
  }

  const shown = live.shown ?? editing.value
  const isTyped = typeof shown === 'string'
  // While a typed text gives no number, the field is marked as wrong and the slider falls back to
  // the value from the props. Typed text is shown as it stands; formatting it would change it
  // under the caret.
  const number = isTyped ? numberOf(shown) : shown
  return (
    <div className="flex min-w-0 flex-col">
      <span className="truncate text-caption font-medium text-on-surface-muted">{label}</span>
      <div className="flex items-center gap-2">
        <LiveSlider
          {...{ label, min, max, step }}
          value={number ?? editing.value}
          onChange={(value) => live.change(value, value)}
          onCommit={live.settle}
        />
        <TextField
          aria-label={label}
          inputMode="decimal"
          autoComplete="off"
          className="h-8 w-16 shrink-0 rounded-large pr-1 pl-1 text-center tabular-nums"
          state={number === undefined ? 'error' : undefined}
          aria-invalid={number === undefined}
          value={isTyped ? shown : formatSliderValue(shown, suffix)}
          onValueChange={(text) => live.change(text, numberOf(text))}
          onFocus={({ currentTarget }) => currentTarget.select()}
          // A press on the slider takes the focus too, but its drag has only begun.
          onBlur={() => isTyped && live.settle()}
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
        />
      </div>
    </div>
  )
}
