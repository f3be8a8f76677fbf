import type { CaptionOverride, CaptionStyle, TextDefinition } from '@kavrix/editor-document'
import { INHERITABLE_RUN_COLOR_KEYS } from '@kavrix/engine/catalogue'

import { listOf, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import {
  LEFT_ALONE,
  type PaintTarget,
  type SlotMatch,
  textStyleColorTarget,
} from './paint-targets.ts'

const RUN_COLOR = /^styleRuns\[(\d+)\]\.style\.(.+)$/
const BLOCK_COLOR = /^style\.(.+)$/
const CAPTION_COLOR = /^(?:style|config\.(?:baseStyle|(activeWord|activeLine)Style))\.(.+)$/

type CaptionPart = 'style' | 'activeWord' | 'activeLine'

function isInheritable(key: string): boolean {
  return INHERITABLE_RUN_COLOR_KEYS.some((inheritable) => inheritable === key)
}

/** The targets of the colour at a path below a saved text clip. */
export function textTargets(
  clip: SavedRecord,
  text: TextDefinition,
  path: string,
  match: SlotMatch,
): PaintTarget[] {
  const savedRuns = listOf(clip.styleRuns).map(recordOrEmpty)
  const runsOver = (over: readonly SavedRecord[]) =>
    text.runs.filter(({ start, end }) =>
      over.some((run) => start < Number(run.end) && end > Number(run.start)),
    )
  const inRuns = (over: readonly SavedRecord[], key: string) =>
    runsOver(over).flatMap(({ style }) => textStyleColorTarget(style, key, match) ?? [])

  const [, index, runKey] = RUN_COLOR.exec(path) ?? []
  if (runKey) return inRuns([savedRuns[Number(index)]!], runKey)
  const [, key] = BLOCK_COLOR.exec(path) ?? []
  if (!key) return []
  const inBlock = textStyleColorTarget(text.style, key, match) ?? []
  const isStyledByBlock = runsOver(savedRuns).length === 0
  if (isStyledByBlock) return [inBlock, inRuns([{ start: 0, end: Infinity }], key)].flat()
  if (!isInheritable(key)) return [inBlock].flat()
  // A run holds its own copy of an effect colour that it inherits. A colour that none takes up is not drawn.
  const heirs = savedRuns.filter((run) => recordOrEmpty(run.style)[key] === undefined)
  return [inBlock, inRuns(heirs, key), LEFT_ALONE].flat()
}

/** The targets of the colour at a path below a saved caption. They lie in its video's own settings. */
export function captionTargets(
  clip: SavedRecord,
  override: CaptionOverride,
  captions: CaptionStyle,
  path: string,
  match: SlotMatch,
): PaintTarget[] {
  const [, activePart, key] = CAPTION_COLOR.exec(path) ?? []
  if (!key) return []
  const inPart = (part: CaptionPart) =>
    textStyleColorTarget(
      override[part] ?? captions[part],
      key,
      match,
      () => (override[part] ??= structuredClone(captions[part])),
    ) ?? []

  const own = inPart((activePart ?? 'style') as CaptionPart)
  if (activePart || !isInheritable(key)) return [own].flat()
  const config = recordOrEmpty(clip.config)
  const heirs = (['activeWord', 'activeLine'] as const).filter(
    (part) => recordOrEmpty(config[`${part}Style`])[key] === undefined,
  )
  return [own, ...heirs.map(inPart), LEFT_ALONE].flat()
}
