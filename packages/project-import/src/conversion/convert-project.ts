/*
 * Turns a stored project into a composition by passing one mutable state through a fixed series of
 * steps. The entry checks supply the rows, the ownership step marks clips that stand for something
 * else, the timeline step converts and rearranges the layers, and captions, palettes, the duration
 * check and the repair finish the result. Many steps hand their results on through the state and
 * not by a return value, so their order matters. A refused document or an exception gives a result
 * with findings but without a project.
 */
import type { Composition } from '@kavrix/editor-document'

import type { AssetRequest } from '../asset-request.ts'
import { convertCaptions } from '../captions/index.ts'
import { createReporter, errorMessageOf, type ImportIssue } from '../issues/index.ts'
import { bindPaletteTargets } from '../palette/index.ts'
import { repairProject } from '../repair/index.ts'
import { customDataValue } from '../saved-values.ts'
import { assembleComposition, liftTransitionClips } from './assemble.ts'
import { readSceneBackdrops } from './backdrops.ts'
import { assignCaptionOwners } from './caption-owners.ts'
import { convertColourFilters } from './clips/colour-filters.ts'
import { convertStoredLayer } from './clips/convert-layer.ts'
import { type ConversionState, createConversionState } from './conversion-state.ts'
import { checkDuration, checkGroupTrims } from './duration-checks.ts'
import { checkProjectEntry } from './entry-checks.ts'
import type { FrameSizes } from './frames/measure-frame-media.ts'
import { finishGroups } from './groups/finish-groups.ts'
import { placeGroups, readGroupTables } from './groups/gather-groups.ts'
import { mixGroupMemberRows } from './groups/member-row-mix.ts'
import { attachLayouts } from './layouts/attach-layouts.ts'
import { auditLayoutLinks } from './layouts/audit-links.ts'
import { checkLayoutDrawOrder } from './layouts/draw-order.ts'
import { applyMainTrackRules } from './main-track/main-track-rules.ts'
import { resolveMainRow } from './main-track/resolve-main-row.ts'
import { claimOverlayCompanions } from './overlays/claim-companions.ts'
import { convertRowTransitions } from './row-transitions.ts'
import { readPalette } from './saved-palettes.ts'
import { settleOnWholeFrames } from './whole-frames.ts'

export type ConversionResult = {
  project?: Composition
  /** The assets that the project uses, in the order of their first use. */
  mediaIds: string[]
  /**
   * Both request lists are set only together with a project, whereas mediaIds is an array in a
   * failed result too.
   */
  assetRequests?: AssetRequest[]
  additionalAssets?: AssetRequest[]
  issues: ImportIssue[]
}

/**
 * Converts a stored project that the reader has read, and appends its findings to the reader's.
 * A bad value costs the part that holds it; the stored document is left as it is.
 */
export function convertStoredProject(
  document: unknown,
  issues: ImportIssue[],
  frameSizes?: FrameSizes,
  mediaSeconds?: ReadonlyMap<string, number>,
): ConversionResult {
  // Returns before a reporter or state exists, so a document of another kind gets no further
  // findings about fields that it cannot have.
  if (issues.some(({ code }) => code === 'wrong-document-kind')) return { mediaIds: [], issues }
  const report = createReporter(issues)
  // Lives outside the try so that the media ids gathered before an exception still reach the last
  // return.
  let state: ConversionState | undefined
  try {
    const checked = checkProjectEntry(document, report)
    // A refused document leaves checked undefined, and the && chain carries that through to the
    // last return; the reason has been reported by then.
    state = checked && createConversionState(checked, { frameSizes, mediaSeconds }, report)
    const project = state && convertProject(state)
    if (state && project) {
      return {
        project,
        mediaIds: [...state.usedMediaIds],
        assetRequests: state.assetRequests,
        additionalAssets: [...state.additionalAssets.values()],
        issues,
      }
    }
  } catch (error) {
    // The path is empty because an exception does not tell which saved part caused it.
    report({ code: 'importer-failure', path: '', message: errorMessageOf(error) })
  }
  return { mediaIds: [...(state?.usedMediaIds ?? [])], issues }
}

function convertProject(state: ConversionState): Composition | undefined {
  const { report } = state
  const palette = readPalette(
    customDataValue(state.document, 'palette'),
    'customData.palette',
    report,
  )
  // Has to run before the timeline is converted: gatherGroupMember, for one, looks in
  // groupOfMember to decide whether a clip stays in its row.
  findOwnerships(state)
  const project = { ...(palette && { palette }), ...convertTimeline(state) }

  const captions = assignCaptionOwners(state, project)
  const addAsset = (request: AssetRequest) => void state.assetRequests.push(request)
  // This call and the next give back findings only, so what they add to the project goes into the
  // object itself.
  convertCaptions(captions.document, project, addAsset, captions.reroutes).forEach(report)
  bindPaletteTargets(captions.document, project).forEach(report)
  // Measures the project as converted, before the repair, and needs the caption shifts that
  // assignCaptionOwners worked out.
  checkDuration(state, project, captions.drawnShifts)
  return repairProject(project, report)
}

/** Which saved clips stand for a part of another clip, a group, a transition or the project. */
function findOwnerships(state: ConversionState): void {
  checkGroupTrims(state)
  resolveMainRow(state)
  // The audit takes the id of the main row, so resolveMainRow has to come first; without a main
  // row it gets undefined.
  const audit = auditLayoutLinks(state.rows, state.resolvedMainRow?.id)
  audit.issues.forEach(state.report)
  state.layoutAudit = audit
  readSceneBackdrops(state)
  readGroupTables(state)
  claimOverlayCompanions(state)
}

function convertTimeline(state: ConversionState): Composition {
  // Gives one layer for each kept row in the same order. placeGroups relies on this when it uses a
  // row index as an index into the layers.
  const layers = state.rows.map((row) => convertStoredLayer(state, row))
  placeGroups(state, layers)
  const mainLayer = applyMainTrackRules(state, layers)
  settleOnWholeFrames(state, layers, mainLayer)
  const attachedLayouts = attachLayouts(state, layers, mainLayer)
  mixGroupMemberRows(state)
  convertColourFilters(state, layers)
  convertRowTransitions(state, layers)
  // From here on a group's children hold times and positions relative to the group, so a step that
  // needs their timeline values belongs above.
  finishGroups(state, layers)
  const layersAboveCaptions = liftTransitionClips(state, layers)
  // finishGroups sets a group's start from its children, so sorting any earlier could leave the
  // main clips out of order.
  mainLayer?.clips.sort((one, other) => one.startTicks - other.startTicks)
  checkLayoutDrawOrder(state, attachedLayouts)
  return assembleComposition(state, layers, layersAboveCaptions, mainLayer)
}
