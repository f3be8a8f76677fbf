/*
 * Reads a stored document in two phases: the checks note every finding by its stored path in one
 * shared `Reading`, then a single pass builds the copy without the parts that were left out.
 * Highlight edits are recognised first and take a short way out, returned as they came. The order
 * matters: the media and group checks use what the row check returns, and the copy must come last
 * because it relies on the notes of all the checks.
 */
import {
  documentOwner,
  HighlightEditsShape,
  type PolicyRegistry,
  sourcePolicyRegistry,
  storedMediaOf,
  timelineOwner,
} from '../format/index.ts'
import type { ImportIssue, IssuePathMap } from '../issues/index.ts'
import {
  isFilledText,
  isRecord,
  listOf,
  ownValue,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'
import { checkGroups } from './check-groups.ts'
import { checkLibrary, checkMedia, checkStreamSelection } from './check-library.ts'
import { checkRows } from './check-rows.ts'
import { checkSavedOwner, checkSavedShape } from './check-shape.ts'
import { type Reading, refuse, startReading } from './reading.ts'
import { renumberStoredDocument } from './renumber.ts'

const REQUIRED_HIGHLIGHT_MAPS = [
  'framings',
  'captionStyles',
  'hiddenCaptions',
  'captionTransforms',
  'captionTexts',
]
/**
 * Absorbs rounding when seconds are added and subtracted.
 */
const FIT_TOLERANCE_SECONDS = 0.000_001

/**
 * Checks a stored document, appends what it finds to `issues` and returns a copy without the parts
 * that cannot be converted. `pathMap` then leads from paths of the copy back to stored paths.
 */
export function readStoredDocument(
  document: unknown,
  issues: ImportIssue[],
  registry: PolicyRegistry = sourcePolicyRegistry,
  pathMap: IssuePathMap = new Map(),
): unknown {
  // Done before any early return, so a reused map never holds paths of an earlier document.
  pathMap.clear()
  const reading = startReading(issues, registry)
  if (isRecord(document) && isHighlightEdits(document)) {
    checkHighlightEdits(reading, document)
    return document
  }
  checkSavedOwner(reading, document, documentOwner, '')
  // A value that is no record has no parts to check or copy, so it goes back unchanged.
  if (!isRecord(document)) return document

  checkStreamSelection(reading, document)
  checkTimeline(reading, document.timeline)
  checkLibrary(reading, document.library)
  const layers = listOf(ownValue(document.timeline, 'layers'))
  const rows = checkRows(reading, layers)
  checkMedia(reading, storedMediaOf(document), rows.clips)
  checkGroups(reading, rows)
  // Without rows there is nothing an ID could name, so the main-layer entry is left alone.
  if (layers.length > 0) checkMainLayer(reading, document.customData, rows.layerIds)
  checkFitDuration(reading, ownValue(document.timeline, 'fitDuration'), layers)
  reportNonRendering(reading)
  return renumberStoredDocument(reading, document, pathMap)
}

function isHighlightEdits(document: SavedRecord): boolean {
  const has = (name: string) => Object.hasOwn(document, name)
  // `timeline` or `display` marks a project even if its version is 1.
  if (document.version !== 1 || has('timeline') || has('display')) return false
  // One of the maps is enough, so incomplete edits are still recognised and their missing maps
  // reported.
  return REQUIRED_HIGHLIGHT_MAPS.some(has) || has('layoutPreferences')
}

function checkHighlightEdits(reading: Reading, document: SavedRecord): void {
  reading.issues.push({
    code: 'wrong-document-kind',
    path: '',
    message:
      'HighlightEdits v1 is not a stored editor document; selected moment, source media, layouts and transcript context are required to build a timeline',
  })
  checkSavedShape(reading, document, HighlightEditsShape, '')
  for (const name of REQUIRED_HIGHLIGHT_MAPS) {
    if (!Object.hasOwn(document, name)) refuse(reading, name, 'Missing HighlightEdits map')
  }
}

function checkTimeline(reading: Reading, timeline: unknown): void {
  if (timeline === undefined) return
  checkSavedOwner(reading, timeline, timelineOwner, 'timeline')
  if (isRecord(timeline) && !Array.isArray(timeline.layers)) {
    refuse(reading, 'timeline.layers', 'Expected saved layers')
  }
}

function checkMainLayer(reading: Reading, customData: unknown, layerIds: Set<string>): void {
  for (const [index, entry] of listOf(customData).entries()) {
    const [key, value] = listOf(entry)
    // Gives `false` for other keys, which the text test below then passes over.
    const id = key === 'specialLayers' && ownValue(value, 'mainLayerId')
    if (!isFilledText(id) || layerIds.has(id)) continue
    refuse(reading, `customData[${index}][1].mainLayerId`, 'Dangling main-layer ID')
    // The issue points at the ID, but the whole pair is left out of the copy.
    reading.leftOut.push(`customData[${index}]`)
  }
}

/**
 * Only reports a difference; the saved value stays in the copy. A clip with start 2, duration 10.5
 * and right trim 2 ends at 10.5, so a saved 10 is stale. One field that is no number makes the sum
 * NaN and takes that clip out of the measurement. With no visible clips the extent is 0.
 */
function checkFitDuration(reading: Reading, saved: unknown, layers: readonly unknown[]): void {
  if (typeof saved !== 'number') return
  const measured = recordsOf(layers)
    .filter(({ visible }) => visible !== false)
    .flatMap(({ clips }) => recordsOf(clips))
    .map((clip) => secondsOf(clip.startTime) + secondsOf(clip.duration) - secondsOf(clip.rightTrim))
    .filter(Number.isFinite)
    .reduce((extent, end) => Math.max(extent, end), 0)
  if (Math.abs(saved - measured) <= FIT_TOLERANCE_SECONDS) return
  reading.issues.push({
    code: 'stale-fit-duration',
    path: 'timeline.fitDuration',
    message: 'Saved export duration differs from visible source extent',
    details: { saved, measured },
  })
}

function secondsOf(value: unknown): number {
  // Converting a stored object would run whatever it holds as `valueOf`, and throw.
  return value && typeof value === 'object' ? Number.NaN : Number(value ?? 0)
}

function reportNonRendering({ nonRendering, issues }: Reading): void {
  for (const [field, paths] of nonRendering) {
    // A `Set` keeps insertion order, so this is the first place where the value was found.
    const [path] = paths
    const count = paths.size
    const [values, them] = count === 1 ? ['value', 'it'] : ['values', 'them']
    issues.push({
      code: 'non-rendering-value-dropped',
      path,
      message: `${count} saved ${field} ${values} dropped: main keeps ${them} for later edits and draws nothing from ${them}`,
      details: { field, count },
    })
  }
}
