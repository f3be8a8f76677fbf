/*
 * Turns the takes of a finished session into playable segments, a report and an edit plan. The
 * takes must come in playing order, because merging lays them end to end. The measurements are
 * merged once, and the report and the plan are both built from that result, so their times share
 * one time line.
 */
import { recordingExtensionOf } from '../../../features/capture/recording/index.ts'
import {
  buildEditPlan,
  buildTakeReport,
  type EditMarker,
  mergeTakeRaws,
  type TakeRaw,
  type TakeReport,
  toReportInput,
} from '../report/index.ts'
import { beatStartTimesMs, type ProposalScript } from '../script/index.ts'
import type { RecordedPart } from './parts.ts'
import type { RecordedMedia } from './take-recorder.ts'

/** The prompter waits this long after a take begins. */
export const LEAD_IN_MS = 1000

export type SessionTake = RecordedPart & RecordedMedia & { raw: TakeRaw }

/** Its address is good for as long as the recorder's owner lives. */
export type RecordedTake = RecordedMedia & { url: string; durationMs: number }

export type FinishedRecording = {
  segments: RecordedTake[]
  report: TakeReport
  plan: EditMarker[]
  beatStartsMs: number[]
  leadInMs: number
}

export function finishedRecordingOf(
  parts: readonly SessionTake[],
  script: ProposalScript,
  wpm: number,
): FinishedRecording {
  // Script times start at the first word, while take times include the lead-in, so the expected
  // starts are moved by 1000 ms to fit among the measured ones.
  const expectedStarts = beatStartTimesMs(script, wpm).map((start) => start + LEAD_IN_MS)
  const raws = parts.map(({ raw }) => raw)
  const input = toReportInput(mergeTakeRaws(raws, expectedStarts))
  return {
    segments: parts.map(({ url, blob, mimeType, durationMs }) => ({
      url,
      blob,
      mimeType,
      durationMs,
    })),
    report: buildTakeReport(input),
    plan: buildEditPlan(script, input.beatStartsMs, input.silences),
    beatStartsMs: input.beatStartsMs,
    leadInMs: LEAD_IN_MS,
  }
}

export function takesToFiles({ segments }: Pick<FinishedRecording, 'segments'>): File[] {
  return segments.map(
    ({ blob, mimeType }, index) =>
      new File([blob], `take-${index + 1}.${recordingExtensionOf(mimeType)}`, { type: mimeType }),
  )
}
