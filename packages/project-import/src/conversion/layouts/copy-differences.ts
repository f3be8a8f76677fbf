/*
 * Compares a copy with its owner and lists what would be lost if the copy became a cell. Custom
 * data, clip fields and style are compared key by key, with filters that leave out what a cell may
 * have for itself or what makes no difference. The remaining pairs go on a stack that is worked
 * down to single values, and those that differ become `layout-duplicate-difference` issues. A
 * repeated cell gives an issue with a different code, which `linkLayout` takes as a reason not to
 * link.
 */
import { secondsToTicks } from '@kavrix/editor-document'

import { templateReferenceFields } from '../../format/index.ts'
import type { ImportIssue } from '../../issues/index.ts'
import {
  customDataEntries,
  isRecord,
  listOf,
  ownValue,
  recordOrEmpty,
  type SavedRecord,
} from '../../saved-values.ts'
import { BACKGROUND_CELL_ID, type LayoutCellEntry } from './layout-entries.ts'

/** `isPass` marks an effect or filter, whose ids differ in every copy; `holdsPasses` a list of them. */
type Pair = { path: string; owner: unknown; copy: unknown; holdsPasses?: boolean; isPass?: boolean }

const CELL_CUSTOM_DATA = new Set([
  'layoutLink',
  'layoutGroup',
  'cornerRadiusPercent',
  'subtitlesUrl',
  'crop',
  'locked',
  'smartTemplateLayout',
  'realAssetSize',
  ...Object.keys(templateReferenceFields),
])
/**
 * Fields for which a null, false or missing value on both sides means the same.
 */
const NULLABLE_CUSTOM_DATA = new Set([
  'groupId',
  'effectOverlayFit',
  'effectOverlayClipIds',
  'sceneClipEffects',
])
/**
 * `customData` and `style` are left out because they have comparisons of their own, and `muted`
 * and `volume` because `isSilent` covers the sound.
 */
const CELL_FIELDS = new Set(['id', 'layerId', 'customData', 'style', 'muted', 'volume'])
const FADE_FIELD = /^volumeFade(?:In|Out)(?:Duration|Curve)$/
const TIME_FIELDS = new Set(['startTime', 'duration', 'leftTrim', 'rightTrim'])
const PHASE_FIELDS = ['animationDataIn', 'animationDataOut', 'animationDataLoop']
const CELL_STYLE_FIELDS = new Set([
  'clipId',
  'width',
  'height',
  'position',
  'scale',
  'rotation',
  'crop',
  'cropOffset',
  'zoom',
  'cornerRadius',
  'relativeCornerRadius',
  'zIndex',
])

/** What a copy has of its own that a cell cannot keep. */
export function differencesOf(
  owner: LayoutCellEntry,
  copy: LayoutCellEntry,
  isRepeated: boolean,
): ImportIssue[] {
  const { groupId, cellId, clip, path } = copy
  const cell = `Layout ${groupId} cell ${cellId}`
  const issues: ImportIssue[] = []
  const differs = (at: string, message: string) =>
    issues.push({ code: 'layout-duplicate-difference', path: at, message })
  if ((clip.type === 'video' || clip.type === 'audio') && !isSilent(copy)) {
    differs(
      `${path}.muted`,
      `${cell} has an audible source, which main plays; a cell plays no sound`,
    )
  }
  if (isRepeated) {
    issues.push({
      code: 'invalid-layout-link',
      path,
      message: `Layout ${groupId} repeats cell ${cellId}`,
    })
  }

  const stack = [
    ...customDataPairs(owner, copy),
    ...fieldPairs(owner, copy),
    ...stylePairs(owner, copy),
  ]
  // Lists and records are replaced by their members until plain values are left, so `{ y: { z: 2 }
  // }` against `{ y: { z: 3 } }` reports just `y.z`. Popping takes the last pair first, so the
  // issues do not follow the order of the fields.
  for (let pair = stack.pop(); pair; pair = stack.pop()) {
    if (pair.owner === pair.copy) continue
    const members = memberPairsOf(pair)
    for (const member of members ?? []) stack.push(member)
    // Two empty lists give no members but still a list, so they are not reported as different.
    if (members) continue
    const values = `owner=${JSON.stringify(pair.owner)} duplicate=${JSON.stringify(pair.copy)}`
    differs(pair.path, `${cell} differs from owner ${owner.id}: ${values}`)
  }
  return issues
}

function isSilent({ clip, row }: LayoutCellEntry): boolean {
  return row.muted || row.gain === 0 || clip.muted === true || clip.volume === 0
}

/**
 * Keys of either side are covered, and a missing one reads as `undefined`. The maps keep inherited
 * properties from showing up as values. For lists the keys are indexes, so elements are compared
 * by position.
 */
function pairsOf(owner: object, copy: object, path: string): (Pair & { key: string })[] {
  const [ofOwner, ofCopy] = [new Map(Object.entries(owner)), new Map(Object.entries(copy))]
  return [...new Set([...ofOwner.keys(), ...ofCopy.keys()])].map((key) => ({
    key,
    path: `${path}.${key}`,
    owner: ofOwner.get(key),
    copy: ofCopy.get(key),
    holdsPasses: key === 'effects' || key === 'filters',
  }))
}

/** Nothing where the two values are not both records or both lists. */
function memberPairsOf({ owner, copy, path, holdsPasses, isPass }: Pair): Pair[] | undefined {
  if (Array.isArray(owner) && Array.isArray(copy)) {
    // The mark moves from the list to its elements, so that the next step can ignore the ids of an
    // effect but not those of other records.
    return pairsOf(owner, copy, path).map((pair) => ({ ...pair, isPass: holdsPasses }))
  }
  if (!isRecord(owner) || !isRecord(copy)) return undefined
  return pairsOf(owner, copy, path).filter(
    ({ key }) => !isPass || (key !== 'id' && key !== 'clipId'),
  )
}

function customDataPairs(owner: LayoutCellEntry, copy: LayoutCellEntry): Pair[] {
  const dataOf = ({ clip }: LayoutCellEntry) =>
    Object.fromEntries(customDataEntries(clip.customData))
  return pairsOf(dataOf(owner), dataOf(copy), `${copy.path}.customData`).filter((pair) => {
    // A background on the owner alone is no loss, as the copy has none to give up.
    if (pair.key === 'sceneBackground') return Boolean(pair.copy)
    if (NULLABLE_CUSTOM_DATA.has(pair.key)) return Boolean(pair.owner || pair.copy)
    return !CELL_CUSTOM_DATA.has(pair.key)
  })
}

function fieldPairs(owner: LayoutCellEntry, copy: LayoutCellEntry): Pair[] {
  // Strokes are left out because `convertCell` reads the copy's own, and the fill's blur because
  // it becomes the radius of the backdrop.
  const ownerFields = withoutEffects(owner.clip, isStroke)
  const copyFields = withoutEffects(
    copy.clip,
    copy.cellId === BACKGROUND_CELL_ID ? isFillBlur : isStroke,
  )
  return pairsOf(ownerFields, copyFields, copy.path).filter((pair) => {
    // Fades cannot be heard on a silent copy.
    if (FADE_FIELD.test(pair.key)) return !isSilent(copy)
    if (pair.key === 'animationController') return hasPhases(pair.owner) || hasPhases(pair.copy)
    if (
      TIME_FIELDS.has(pair.key) &&
      typeof pair.owner === 'number' &&
      typeof pair.copy === 'number'
    ) {
      // Seconds that convert to the same tick count as equal.
      return secondsToTicks(pair.owner) !== secondsToTicks(pair.copy)
    }
    return !CELL_FIELDS.has(pair.key)
  })
}

function stylePairs(owner: LayoutCellEntry, copy: LayoutCellEntry): Pair[] {
  return pairsOf(
    recordOrEmpty(owner.clip.style),
    recordOrEmpty(copy.clip.style),
    `${copy.path}.style`,
  ).filter(({ key }) => !CELL_STYLE_FIELDS.has(key))
}

function withoutEffects(
  clip: SavedRecord,
  isLeftOut: (effect: SavedRecord) => boolean,
): SavedRecord {
  const effects = listOf(clip.effects).filter((effect) => !isLeftOut(recordOrEmpty(effect)))
  return { ...clip, effects }
}

function isStroke({ effectId }: SavedRecord): boolean {
  return effectId === 'clip_stroke'
}

function isFillBlur({ id, effectId, name }: SavedRecord): boolean {
  return [id, effectId, name].includes('background_blur')
}

function hasPhases(controller: unknown): boolean {
  return PHASE_FIELDS.some((phase) => ownValue(controller, phase))
}
