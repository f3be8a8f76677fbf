import { allLayers, type Composition, mergeEqualRuns, walkItems } from '@kavrix/editor-document'
import {
  CAPTION_REFERENCE_PATH,
  paletteSlotPaths,
  SHAPE_COLOR_PATH,
} from '@kavrix/engine/catalogue'

import type { ImportIssue } from '../issues/index.ts'
import type { SavedRecord } from '../saved-values.ts'
import { mapProjectPalette } from './map-project-palette.ts'
import { walkStyleColors } from './walk/index.ts'

/**
 * The older editor let a colour follow the palette when it equalled a slot's colour. This writes
 * those links into the converted project, and reports the colours that have no paint to hold one.
 */
export function bindPaletteTargets(document: SavedRecord, project: Composition): ImportIssue[] {
  const issues: ImportIssue[] = []
  for (const { source, colors, owner, targetsOf } of mapProjectPalette(document, project)) {
    for (const { sourcePath, slot } of paletteSlotPaths(source, colors, walkStyleColors)) {
      const targets = targetsOf({ sourcePath, slot, color: colors.get(slot)! })
      for (const write of targets) write()
      if (targets.length > 0 || isNeverDrawn(sourcePath)) continue
      issues.push({
        code: 'palette-target-unmapped',
        path: `${owner}:${sourcePath}`,
        message: `Main binds this colour to palette slot ${slot}; it has no native paint, so recolouring does not change it`,
        details: { owner, slot },
      })
    }
  }
  mergeBoundRuns(project)
  return issues
}

function isNeverDrawn(sourcePath: string): boolean {
  return CAPTION_REFERENCE_PATH.test(sourcePath) || SHAPE_COLOR_PATH.test(sourcePath)
}

/** Two spellings of one colour are the same slot now, and equal neighbours are refused. */
function mergeBoundRuns(project: Composition): void {
  for (const layer of allLayers(project)) {
    for (const { item } of walkItems(layer.clips)) {
      if (item.kind === 'text') item.text.runs = mergeEqualRuns(item.text.runs)
    }
  }
}
