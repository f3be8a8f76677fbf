/*
 * Turns a script, the start of each beat and the silences into one list of edit markers in time
 * order. A beat can give several edits, all placed at its start, and each silence gives one cut as
 * long as the silence.
 */
import { pointsOf, type ProposalScript, type ScriptBeat } from '../script/index.ts'
import type { Silence } from './take-report.ts'

type BeatEdit =
  | { kind: 'hook_zoom' | 'punch_in' | 'broll' | 'payoff_highlight'; label?: string }
  | { kind: 'list_card'; index: number; total: number }
  | { kind: 'end_card' }

export type EditMarker = { atMs: number } & (
  | (BeatEdit & { beatId: string })
  | { kind: 'cut_pause'; durationMs: number }
)

function editsOf(beat: ScriptBeat, points: readonly ScriptBeat[]): BeatEdit[] {
  const { kind, emphasis, showThing } = beat
  const edits: BeatEdit[] = []
  if (kind === 'hook') edits.push({ kind: 'hook_zoom', label: emphasis })
  if (kind === 'point' && points.length > 1) {
    // The position is found by object identity, so the points must be the script's own beat
    // objects, as the filter in pointsOf leaves them; a copy would give 0.
    edits.push({ kind: 'list_card', index: points.indexOf(beat) + 1, total: points.length })
  }
  if (emphasis && kind !== 'hook' && kind !== 'payoff') {
    edits.push({ kind: 'punch_in', label: emphasis })
  }
  if (showThing) edits.push({ kind: 'broll', label: showThing })
  if (kind === 'payoff') edits.push({ kind: 'payoff_highlight', label: emphasis })
  if (kind === 'cta') edits.push({ kind: 'end_card' })
  return edits
}

export function buildEditPlan(
  script: ProposalScript,
  beatStartsMs: readonly number[],
  silences: readonly Silence[],
): EditMarker[] {
  const points = pointsOf(script)
  const markers: EditMarker[] = script.beats.flatMap((beat, index) =>
    editsOf(beat, points).map((edit) => ({
      ...edit,
      beatId: beat.id,
      atMs: beatStartsMs[index] ?? 0,
    })),
  )
  for (const { startMs, endMs } of silences) {
    markers.push({ kind: 'cut_pause', atMs: startMs, durationMs: endMs - startMs })
  }
  // The sort is stable: at equal times edits keep the order in which editsOf added them, ahead of
  // a cut.
  return markers.sort((a, b) => a.atMs - b.atMs)
}
