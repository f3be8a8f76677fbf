/*
 * Picks the cut-aways out of a document and takes single clips out again. Listing walks the rows,
 * tests the framed clips there and returns flat entries in order of start time; the ids in an
 * entry are what the removal needs to find its clip. Documents are treated as immutable: a removal
 * returns a new one that shares the rows it did not touch.
 */
import {
  allLayers,
  type EditorDocument,
  type FramedClip,
  isFramedClip,
  type Layer,
  type MediaReference,
  ticksToSeconds,
  type TimelineItem,
} from '@kavrix/editor-document'

export const BROLL_ROW_ID = 'brolls'
/** Hidden; it keeps the cut-aways that fall outside the kept ranges of a clip. */
export const PARKED_BROLL_ROW_ID = 'brolls-parked'
export const BROLL_ID_PREFIX = 'broll-'

/** Of the display's width and height. */
const FULL_FRAME_SHARE = 0.9

export type BrollClip = {
  layerId: string
  clipId: string
  kind: FramedClip['kind']
  startSecs: number
  endSecs: number
  picture?: MediaReference
}

export function isBrollClip(
  clip: TimelineItem,
  { project: { display } }: EditorDocument,
): clip is FramedClip {
  // Without the id prefix, size decides, and both sides must pass: on a 1920x1080 display
  // 1800x1000 counts, but 1920x900 does not, since 900 is below 972.
  if (!isFramedClip(clip)) return false
  const { width, height } = clip.transform
  return (
    clip.id.startsWith(BROLL_ID_PREFIX) ||
    (width >= FULL_FRAME_SHARE * display.width && height >= FULL_FRAME_SHARE * display.height)
  )
}

export function brollClips(document: EditorDocument): BrollClip[] {
  const { project, media } = document
  const entryOf = (layerId: string, clip: FramedClip): BrollClip => {
    const { assetId } =
      clip.kind === 'video' ? clip.video : clip.kind === 'gif' ? clip.gif : clip.image
    const picture = media.find(({ id }) => id === assetId)
    return {
      layerId,
      clipId: clip.id,
      kind: clip.kind,
      startSecs: ticksToSeconds(clip.startTicks),
      endSecs: ticksToSeconds(clip.startTicks + clip.durationTicks),
      ...(picture && { picture }),
    }
  }
  // The sort works on the fresh array of flatMap, so the order of the document's clips stays as it
  // is.
  return allLayers(project)
    .filter(({ id }) => id !== project.timeline.mainLayerId && id !== PARKED_BROLL_ROW_ID)
    .flatMap(({ id, clips }) =>
      clips.flatMap((clip) => (isBrollClip(clip, document) ? entryOf(id, clip) : [])),
    )
    .sort((a, b) => a.startSecs - b.startSecs)
}

export function removeClipFromDocument(
  document: EditorDocument,
  { layerId, clipId }: Pick<BrollClip, 'layerId' | 'clipId'>,
): EditorDocument {
  // The b-roll row goes once it is empty; other rows stay even without clips.
  const without = (rows: readonly Layer[]) =>
    rows
      .map((row) =>
        row.id === layerId ? { ...row, clips: row.clips.filter(({ id }) => id !== clipId) } : row,
      )
      .filter(({ id, clips }) => id !== BROLL_ROW_ID || clips.length > 0)
  const { project } = document
  const { layers, layersAboveCaptions } = project.timeline
  const timeline = {
    ...project.timeline,
    layers: without(layers),
    ...(layersAboveCaptions && { layersAboveCaptions: without(layersAboveCaptions) }),
  }
  return { ...document, project: { ...project, timeline } }
}
