/*
 * Decides whether a stored document can be converted at all and collects the basic values that the
 * later steps work from. Unusable dimensions, timeline or fps refuse the whole document, while a
 * bad background colour is replaced and a bad layer left out, each with a finding. The rows are
 * read only after timedByFrames has adjusted the saved times, so the document and the rows in the
 * result agree.
 */
import { type Display, frameDurationTicks, type Tick } from '@kavrix/editor-document'

import { invalidStored, type ReportIssue } from '../issues/index.ts'
import {
  isFilledText,
  isRecord,
  listOf,
  numberOr,
  ownValue,
  type SavedRecord,
} from '../saved-values.ts'
import { timedByFrames } from './frame-clock.ts'
import { rowPathOf, type SavedRow, savedRowOf } from './saved-rows.ts'

/** What a stored project must have before anything of it can be converted. */
export type CheckedProject = {
  /**
   * Its times may already be rescaled, so they need not equal the stored ones.
   */
  document: SavedRecord
  display: Display
  fps: number
  frameTicks: Tick
  gain: number
  rows: SavedRow[]
}

/**
 * Takes six or eight hex digits in either case; short forms such as #fff and colour names do not
 * match.
 */
const BACKGROUND_COLOUR = /^#(?:[\da-f]{6}|[\da-f]{8})$/i

export function checkProjectEntry(
  document: unknown,
  report: ReportIssue,
): CheckedProject | undefined {
  if (!isRecord(document)) {
    report(invalidStored('', 'Expected a saved project document'))
    return undefined
  }
  // Returns undefined so that a failed check can report and leave in one statement.
  const refuse = (path: string) => {
    report(
      invalidStored(path, 'A saved project needs positive display dimensions and a positive fps'),
    )
    return undefined
  }
  const { display, timeline } = document
  if (!isRecord(display)) return refuse('display')
  if (!isRecord(timeline)) return refuse('timeline')
  const fps = numberOr(timeline.fps, 0)
  const frameTicks = frameTicksOf(fps)
  if (frameTicks === undefined) return refuse('timeline.fps')
  const [width, height] = [numberOr(display.width, 0), numberOr(display.height, 0)]
  if (width <= 0 || height <= 0) return refuse('display')

  const timed = timedByFrames(document, fps, frameTicks)
  return {
    document: timed,
    display: {
      width: wholePixels(width),
      height: wholePixels(height),
      backgroundColor: readBackground(display.backgroundColor, report),
    },
    fps,
    frameTicks,
    gain: numberOr(timeline.volume, 1),
    rows: readRows(ownValue(timed.timeline, 'layers'), report),
  }
}

/** The older editor could work out half a pixel from a picture and a format. */
function wholePixels(length: number): number {
  // The caller tests for positive sides before rounding, so 0.3 gets this far, rounds to 0 and is
  // raised to 1. A side of 607.5 becomes 608.
  return Math.max(1, Math.round(length))
}

/**
 * Turns an exception about the rate into undefined, so that it is reported against timeline.fps
 * and not as an importer failure.
 */
function frameTicksOf(fps: number): Tick | undefined {
  try {
    return frameDurationTicks(fps)
  } catch {
    return undefined
  }
}

function readBackground(colour: unknown, report: ReportIssue): string {
  if (typeof colour === 'string' && BACKGROUND_COLOUR.test(colour)) return colour
  report({
    code: 'invalid-background-color',
    path: 'display.backgroundColor',
    message: 'Invalid saved background color; black substituted',
  })
  return '#000000'
}

function readRows(layers: unknown, report: ReportIssue): SavedRow[] {
  const rows = new Map<string, SavedRow>()
  for (const [position, row] of listOf(layers).entries()) {
    // With a repeated id the first valid layer stays and the later ones are left out.
    if (isRecord(row) && isFilledText(row.id) && !rows.has(row.id) && Array.isArray(row.clips)) {
      // Counts the kept rows and not the saved positions: if the second of three layers is
      // invalid, the third gets 1. Later steps use the row index to look up rows and layers, so it
      // must have no gaps.
      rows.set(row.id, savedRowOf(row, rows.size))
    } else {
      const message = 'Invalid or duplicate saved layer; layer omitted'
      // The saved position is used here, so the finding points to the right layer in the stored
      // document.
      report({ code: 'invalid-layer', path: rowPathOf(position), message })
    }
  }
  return [...rows.values()]
}
