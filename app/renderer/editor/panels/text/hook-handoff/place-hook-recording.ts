/*
 * Puts a handed-over hook, a recording and a headline, into the project as one composed edit. The
 * recording must be imported and opened as media before its clip can be made; the headline needs
 * no import. Both parts are functions of the project, so rows, lengths and positions are worked
 * out against the project as it is when the edit is applied, not as it was before the import was
 * awaited.
 */
import {
  allLayers,
  composeEdits,
  createMediaClip,
  findClipOnLayers,
  mainLayerOf,
  placeItem,
  type ProjectEdit,
  shiftItems,
} from '@kavrix/editor-document'

import { newRowAboveTop, snapTicksToFrame } from '../../../commands/index.ts'
import type { EditorHost } from '../../../host/index.ts'
import { describeMediaAsset } from '../../../media-resolution/index.ts'
import { hookTextPresetClip } from '../presets/index.ts'
import type { HookHandoff } from './hook-handoff.ts'

/**
 * Fixed ids, not random ones: finding a clip with one of them is how a later run knows that this
 * part is already placed.
 */
const hookRecordingId = 'collection-hook-recording'
const hookTextId = 'collection-hook-text'
const hookTextSeconds = 5

type Recording = NonNullable<HookHandoff['recording']>

/** One undo step; what the project already holds is not placed again. */
export async function placeHookRecording(
  host: EditorHost,
  handoff: HookHandoff,
  currentHost: () => EditorHost,
): Promise<void> {
  const lacks = (id: string) => !findClipOnLayers(host.project, id)
  const recording = lacks(hookRecordingId) ? handoff.recording : undefined
  const text = lacks(hookTextId) ? handoff.text : undefined
  const edits: ProjectEdit[] = []
  if (recording) edits.push(await recordingEditOf(recording, currentHost))
  if (text) {
    // The headline lasts as long as the recording placed along with it. When no recording is
    // placed in this run, the text's own duration counts, and failing that 5 seconds.
    const seconds = recording?.durationSecs ?? text.durationSecs ?? hookTextSeconds
    edits.push((project) => {
      const headline = hookTextPresetClip(project, { id: hookTextId, text }, seconds)
      return placeItem(project, newRowAboveTop(project), headline)
    })
  }
  // The host is asked for again after the import; if the editor has closed meanwhile, this throws
  // and nothing is placed.
  if (edits.length > 0) currentHost().apply(composeEdits(edits))
}

async function recordingEditOf(
  { contentHash, url, durationSecs }: Recording,
  currentHost: () => EditorHost,
): Promise<ProjectEdit> {
  const assetId = await currentHost().media.import({
    id: crypto.randomUUID(),
    kind: 'video',
    name: 'Hook',
    source: { type: 'media-storage', contentHash, url },
  })
  const opened = currentHost().editor?.getMedia().get(assetId)
  if (!opened) throw new Error(`The hook recording ${assetId} did not open`)
  return (project) => {
    const clip = createMediaClip(project, describeMediaAsset(opened), hookRecordingId, 0)
    // The clip and the shift below use this same length, so the gap made at the start fits the
    // recording.
    const durationTicks = Math.min(clip.durationTicks, snapTicksToFrame(project, durationSecs))
    const mainRow = mainLayerOf(project)
    if (!mainRow) throw new Error('The project has no main row for the hook recording')
    // Taken from all layers, so that items on other rows keep their timing against the main row.
    const itemIds = allLayers(project).flatMap(({ clips }) => clips.map(({ id }) => id))
    // The main row's items are left by the shift and pushed by the placing.
    return composeEdits([
      (before) => shiftItems(before, itemIds, durationTicks),
      (shifted) =>
        placeItem(shifted, { kind: 'layer', layerId: mainRow.id }, { ...clip, durationTicks }),
    ])(project)
  }
}
