/*
 * Lists the setup checks with a mark and a verdict each, and a moving level meter beside the audio
 * check. The checks and the failure flag arrive as plain values from the coach and change with a
 * render of the parent. The sound level is a live value instead: the meter subscribes to it by
 * itself, so a new reading redraws the meter and not the list.
 */
import { CheckIcon, TriangleAlertIcon } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { Live } from '../../../foundation/live-value/index.ts'
import type { ProposalRecorder, SetupCheck } from '../../capture/index.ts'

/**
 * Distributes over the union of checks, so each id is paired only with its own verdicts. A
 * template over the whole union would also allow pairs that don't exist.
 */
type VerdictKey<Check = SetupCheck> = Check extends SetupCheck
  ? `${Check['id']}.${Check['verdict']}`
  : never

/**
 * Levels in decibels at which a bar is shortest and tallest, and those heights in pixels. The
 * tallest matches the meter's h-5.5, which is 22 pixels at the default spacing.
 */
const METER = { lowestDb: -60, highestDb: -12, shortest: 3, tallest: 22 }

export function CheckVerdictText({ check: { id, verdict } }: { check: SetupCheck }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'setup.verdicts' })
  // Destructuring loses the link between id and verdict, so the compiler sees every combination;
  // the cast narrows the key to the real pairs.
  return t(`${id}.${verdict}` as VerdictKey)
}

export function SetupChecklist({ coach }: { coach: ProposalRecorder['coach'] }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'setup' })
  return (
    <>
      <ul className="divide-y divide-outline rounded-panel border border-outline bg-surface">
        {coach.checks.map((check) => (
          <li key={check.id} className="flex min-h-16 items-center gap-3 px-4 py-3">
            <CheckMark check={check} />
            <div className="min-w-0 flex-1">
              <p className="text-body-2 font-semibold">{t(`checks.${check.id}`)}</p>
              {check.verdict !== 'pending' && (
                <p className={cn('text-caption', check.isOk && 'text-on-surface-muted')}>
                  <CheckVerdictText check={check} />
                </p>
              )}
            </div>
            {check.id === 'audio' && <AudioLevelMeter levelDb={coach.levelDb} bars={12} />}
          </li>
        ))}
      </ul>
      {coach.hasFaceTrackingFailed && (
        <p className="px-1 text-caption text-alert">{t('tracking_failed')}</p>
      )}
    </>
  )
}

function CheckMark({ check: { verdict, isOk } }: { check: SetupCheck }) {
  const disc = 'grid size-8 shrink-0 place-items-center rounded-full [&_svg]:size-4'
  // Has to come before the isOk test, or a check still waiting for its result would get a success
  // or alert mark.
  if (verdict === 'pending') {
    return (
      <span className={cn(disc, 'bg-neutral-container')}>
        <span className="size-2 rounded-full bg-outline-high motion-safe:animate-pulse" />
      </span>
    )
  }
  return (
    <span className={cn(disc, 'bg-role-container text-role', isOk ? 'role-success' : 'role-alert')}>
      {isOk ? <CheckIcon /> : <TriangleAlertIcon />}
    </span>
  )
}

/**
 * Maps a level to a bar height, clamped at both ends. At -36 dB the share is 24 / 48 = 0.5, giving
 * 3 + 0.5 * 19 = 12.5, rounded to 13 pixels; -70 dB stays at 3.
 */
function barHeightOf(db: number): number {
  const share = Math.min(1, Math.max(0, (db - METER.lowestDb) / (METER.highestDb - METER.lowestDb)))
  return Math.round(METER.shortest + share * (METER.tallest - METER.shortest))
}

type AudioLevelMeterProps = { levelDb: Live<number>; bars?: number }

function AudioLevelMeter({ levelDb, bars = 28 }: AudioLevelMeterProps) {
  // Starts as a flat line at the lowest level. The length is fixed on the first render, so a later
  // change of bars has no effect.
  const [readings, setReadings] = useState(() => Array<number>(bars).fill(METER.lowestDb))
  useEffect(
    () => levelDb.subscribe(() => setReadings((earlier) => [...earlier.slice(1), levelDb.get()])),
    [levelDb],
  )
  return (
    <span aria-hidden className="flex h-5.5 shrink-0 items-center gap-0.5 contain-layout">
      {readings.map((db, index) => (
        <span
          key={index}
          className="w-[3px] rounded-full bg-main/40 transition-[height] duration-75"
          style={{ height: barHeightOf(db) }}
        />
      ))}
    </span>
  )
}
