import { FilmIcon, ZoomInIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, formatMinutes } from '../../../design-system/index.ts'
import {
  pointsOf,
  type ProposalScript,
  type ScriptBeat,
  scriptDurationMs,
  scriptStats,
  scriptWordCount,
} from '../../capture/script/index.ts'
import { sanitizeScriptBeat } from '../script/index.ts'
import { RISING, SETTLING_EASE } from './entrances.ts'

const LONGEST_HOOK_WORDS = 16
const ROW_STAGGER_MS = 70

type ScriptProps = { script: ProposalScript; wpm: number }

const formatBeatStart = (milliseconds: number): string =>
  formatMinutes(Math.round(milliseconds / 1000))

export function ScriptBeatsEditor({
  script,
  wpm,
  onBeatChange,
}: ScriptProps & { onBeatChange: (beatId: string, text: string) => void }) {
  const { t } = useTranslation('create_flow', { keyPrefix: 'script' })
  const points = pointsOf(script)
  const nameOf = (beat: ScriptBeat) =>
    beat.kind === 'point' && points.length > 1
      ? t('numbered_point', { index: points.indexOf(beat) + 1, total: points.length })
      : t(`kinds.${beat.kind}`)
  return (
    <div className="@container shrink-0 rounded-panel border border-outline bg-surface shadow-field">
      <ScriptStats script={script} wpm={wpm} />
      <ol className="flex flex-col p-1.5 @md:p-3">
        {script.beats.map((beat, order) => (
          <ScriptBeatRow
            key={beat.id}
            beat={beat}
            name={nameOf(beat)}
            order={order}
            start={formatBeatStart(
              scriptDurationMs({ ...script, beats: script.beats.slice(0, order) }, wpm),
            )}
            onChange={(text) => onBeatChange(beat.id, text)}
          />
        ))}
      </ol>
    </div>
  )
}

function ScriptStats({ script, wpm }: ScriptProps) {
  const { t } = useTranslation('create_flow', { keyPrefix: 'script' })
  const { hookWords: count, isHookShort, durationMs } = scriptStats(script, wpm)
  return (
    <div className="flex flex-wrap gap-1.5 border-b border-outline px-4 py-3 @md:px-6">
      <Chip>{t('words', { count: scriptWordCount(script) })}</Chip>
      <Chip>{t('duration', { seconds: Math.round(durationMs / 1000), wpm })}</Chip>
      {count > 0 && (
        <Chip colors={isHookShort ? 'role-success' : 'role-alert'}>
          {isHookShort
            ? t('hook_short', { count })
            : t('hook_long', { count, max: LONGEST_HOOK_WORDS })}
        </Chip>
      )}
    </div>
  )
}

type ScriptBeatRowProps = {
  beat: ScriptBeat
  name: string
  order: number
  start: string
  onChange: (text: string) => void
}

function ScriptBeatRow({ beat, name, order, start, onChange }: ScriptBeatRowProps) {
  const { t } = useTranslation('create_flow', { keyPrefix: 'script' })
  const { emphasis, showThing } = sanitizeScriptBeat(beat)
  return (
    <li
      className={cn(
        'rounded-extra-large px-3 py-2 duration-450 focus-within:bg-surface-variant',
        RISING,
        SETTLING_EASE,
      )}
      style={{ transitionDelay: `${order * ROW_STAGGER_MS}ms` }}
    >
      <div className="flex items-baseline gap-1.5 text-small text-on-surface-muted">
        <span className="shrink-0 font-bold tracking-wider text-main uppercase">{name}</span>
        {beat.direction && <span>· {t(`directions.${beat.direction}`)}</span>}
        <span className="ml-auto tabular-nums">{start}</span>
      </div>
      <textarea
        rows={1}
        aria-label={name}
        value={beat.text}
        className="mt-0.5 block field-sizing-content w-full resize-none text-body-2 outline-none @md:text-body-1"
        onChange={(event) => onChange(event.target.value)}
      />
      <div className="mt-1.5 flex flex-wrap gap-1.5 empty:hidden">
        {emphasis && (
          <Chip>
            <ZoomInIcon aria-hidden />
            {t('zoom_on', { word: emphasis })}
          </Chip>
        )}
        {showThing && (
          <Chip>
            <FilmIcon aria-hidden />
            {t('b_roll', { thing: showThing })}
          </Chip>
        )}
      </div>
    </li>
  )
}

function Chip({ colors = 'role-basic', children }: { colors?: string; children: ReactNode }) {
  return (
    <span
      className={cn(
        'inline-flex items-center gap-1 rounded-extra-large bg-role-container px-2 py-0.5 text-caption wrap-anywhere text-on-role-container tabular-nums [&_svg]:size-3 [&_svg]:shrink-0',
        colors,
      )}
    >
      {children}
    </span>
  )
}
