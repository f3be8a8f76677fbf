/*
 * Condenses the merged measurements of a recording into the figures of its report. Voice activity
 * is derived from the levels first, in toReportInput, and takes their place in the input. Hook
 * timing, pauses and the script pace are then computed from it, while the picture checks become
 * shares between 0 and 1.
 */
import { type LevelSample, levelStats } from '../checks/index.ts'
import { paceVerdict, type PaceVerdict, wordsPerMinute } from '../script/index.ts'
import type { MergedRaw } from './merge-takes.ts'

export type Silence = { startMs: number; endMs: number }

type VoiceActivity = { firstVoiceMs?: number; lastVoiceMs?: number; silences: Silence[] }

type ReportInput = Omit<MergedRaw, 'levels'> & VoiceActivity

export type TakeReport = {
  durationMs: number
  isDurationGood: boolean
  wpm?: number
  wpmSource?: 'heard' | 'script'
  paceLevel?: PaceVerdict
  hookStartMs?: number
  isHookOnTime: boolean
  pauseCount: number
  pauseSeconds: number
  framingShare: number
  stillShare: number
  lightShare: number
}

const VOICE_ABOVE_FLOOR_DB = 12
const SHORTEST_PAUSE_MS = 700
const FEWEST_HEARD_WORDS = 30
const LATEST_HOOK_MS = 1000
const GOOD_DURATION_MS = { min: 20_000, max: 60_000 }

function detectVoiceActivity(levels: readonly LevelSample[]): VoiceActivity {
  // The threshold follows the recording's own floor: with a floor of -60 dB, samples from -48 dB
  // count as voice.
  const threshold = levelStats(levels).floorDb + VOICE_ABOVE_FLOOR_DB
  const voiced = levels.filter(({ rmsDb }) => rmsDb >= threshold).map(({ atMs }) => atMs)
  // Dropping the first entry shifts the indexes by one, so `previous` points at the voiced sample
  // before `endMs`. Quiet before the first voiced sample or after the last is not a silence here.
  const silences = voiced
    .slice(1)
    .map((endMs, previous) => ({ startMs: voiced[previous]!, endMs }))
    .filter(({ startMs, endMs }) => endMs - startMs >= SHORTEST_PAUSE_MS)
  return { firstVoiceMs: voiced[0], lastVoiceMs: voiced.at(-1), silences }
}

export function toReportInput({ levels, ...measured }: MergedRaw): ReportInput {
  return { ...measured, ...detectVoiceActivity(levels) }
}

const shareOf = <Value>(samples: readonly Value[], wanted: Value): number =>
  samples.filter((sample) => sample === wanted).length / Math.max(1, samples.length)

function paceOf(input: ReportInput): Pick<TakeReport, 'wpm' | 'wpmSource' | 'paceLevel'> {
  const { heardWordTimesMs: times, firstVoiceMs = 0, lastVoiceMs = 0 } = input
  const heard =
    times.length >= FEWEST_HEARD_WORDS
      ? wordsPerMinute(times.length, times.at(-1)! - times[0]!)
      : undefined
  // Without any voice both times default to 0, and wordsPerMinute answers undefined for an empty
  // span, which leaves all three pace fields out.
  const wpm = heard ?? wordsPerMinute(input.scriptWordCount, lastVoiceMs - firstVoiceMs)
  if (wpm === undefined) return {}
  return { wpm, wpmSource: heard === undefined ? 'script' : 'heard', paceLevel: paceVerdict(wpm) }
}

export function buildTakeReport(input: ReportInput): TakeReport {
  const { durationMs, firstVoiceMs, silences } = input
  // The lead-in is not held against the speaker: voice at 1500 ms after a lead-in of 1000 ms is a
  // hook at 500 ms, and an earlier start counts as 0.
  const hookStartMs =
    firstVoiceMs === undefined ? undefined : Math.max(0, firstVoiceMs - input.leadInMs)
  const silentMs = silences.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)
  return {
    durationMs,
    isDurationGood: durationMs >= GOOD_DURATION_MS.min && durationMs <= GOOD_DURATION_MS.max,
    ...paceOf(input),
    hookStartMs,
    isHookOnTime: hookStartMs !== undefined && hookStartMs <= LATEST_HOOK_MS,
    pauseCount: silences.length,
    pauseSeconds: Math.round(silentMs / 100) / 10,
    framingShare: shareOf(input.framing, 'good'),
    stillShare: shareOf(input.movement, 'still'),
    lightShare: shareOf(input.light, 'good'),
  }
}
