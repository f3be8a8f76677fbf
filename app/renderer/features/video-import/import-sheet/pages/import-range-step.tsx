/*
 * Lets a person import all of a video or a part given in minutes. The two fields hold raw text,
 * and the range in milliseconds and its error are derived from that text and the limits on each
 * render, so there is no second copy to keep in step. The button hands the derived range to
 * onImport and stays disabled while there is an error.
 */
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, RadioGroup, RadioGroupItem, TextField } from '../../../../design-system/index.ts'
import type { ImportRange } from '../../server-import/index.ts'
import {
  defaultRangeEndMinutes,
  importRangeError,
  minutesToMs,
  type RangeLimits,
  wholeMinutesOf,
} from './import-range.ts'

type ImportRangeStepProps = RangeLimits & {
  isImporting: boolean
  /** Without a range, all of the video. */
  onImport: (range?: ImportRange) => void
}

export function ImportRangeStep({ isImporting, onImport, ...limits }: ImportRangeStepProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet' })
  const { maxDurationMs } = limits
  // With a maximum length the whole video cannot be chosen: its option is disabled below, so the
  // mode has to start at 'part'. The limits are read for this on the first render only.
  const [mode, setMode] = useState(maxDurationMs === null ? 'all' : 'part')
  const [start, setStart] = useState('0')
  const [end, setEnd] = useState(String(defaultRangeEndMinutes(limits)))
  // In 'all' mode this is undefined, which hides the fields, skips the check and tells onImport to
  // take the whole video. The typed texts stay in state, so they are back when 'part' is chosen
  // again.
  const range =
    mode === 'part' ? { startMs: minutesToMs(start), endMs: minutesToMs(end) } : undefined
  const error = range ? importRangeError(range, limits) : null
  return (
    <div className="flex flex-col gap-4">
      <RadioGroup
        orientation="horizontal"
        value={mode}
        onValueChange={setMode}
        aria-label={t('range.description')}
        className="gap-3"
      >
        <RangeMode value="all" label={t('range.all')} disabled={maxDurationMs !== null} />
        <RangeMode value="part" label={t('range.part')} />
      </RadioGroup>
      {range && (
        <div className="flex gap-3">
          <MinutesField label={t('range.start')} value={start} onValueChange={setStart} />
          <MinutesField label={t('range.end')} value={end} onValueChange={setEnd} />
        </div>
      )}
      <div className="flex items-center gap-4">
        <div className="flex-1 text-caption">
          {maxDurationMs !== null && (
            <p className="text-on-surface-muted">
              {t('range.max_hint', { minutes: wholeMinutesOf(maxDurationMs) })}
            </p>
          )}
          {error && (
            <p role="alert" className="text-error">
              {t(`range.${error}`)}
            </p>
          )}
        </div>
        <Button
          size="sm"
          className="px-5"
          disabled={error !== null}
          isLoading={isImporting}
          onClick={() => onImport(range)}
        >
          {t('import')}
        </Button>
      </div>
    </div>
  )
}

/**
 * The label wraps the radio item, so a click anywhere on the card selects it. The card's checked
 * and disabled looks follow the item inside it.
 */
function RangeMode({ label, ...choice }: { value: string; label: string; disabled?: boolean }) {
  return (
    <label className="flex flex-1 cursor-pointer items-center gap-2.5 rounded-extra-large border border-outline p-3 text-body-2 font-semibold transition-colors has-data-checked:border-main has-data-checked:bg-main/6 has-data-disabled:cursor-not-allowed has-data-disabled:opacity-dim-2">
      <RadioGroupItem {...choice} />
      {label}
    </label>
  )
}

/**
 * The step of "any" lets the browser accept fractions: 1.5 is a valid entry and minutesToMs makes
 * 90,000 ms of it.
 */
function MinutesField({
  label,
  ...field
}: {
  label: string
  value: string
  onValueChange: (text: string) => void
}) {
  // Two of these fields stand side by side, so each needs its own id to tie its label to its
  // input.
  const id = useId()
  return (
    <div className="flex flex-1 flex-col gap-1.5">
      <label htmlFor={id} className="text-caption-highlight">
        {label}
      </label>
      <TextField
        id={id}
        type="number"
        inputMode="numeric"
        min={0}
        step="any"
        className="tabular-nums"
        {...field}
      />
    </div>
  )
}
