import {
  type EditorDocument,
  mainRowOf,
  mergeFields,
  ticksToSeconds,
} from '@kavrix/editor-document'
import {
  applyFramingToMainClips,
  areScenesInOrder,
  contentEndOf,
  frameTakenIn,
  keptRanges,
  mainAssetClips,
  mainTranscript,
  mainVideoAssetId,
  mainVideoClips,
  mapRows,
  rebuildToRanges,
  withCutMaterial,
  withScenesInOrder,
} from '@kavrix/editor-document/kept-ranges'

import { areInOneShape, type Versions } from './clip-versions.ts'
import { withItemsOf } from './own-items.ts'
import { keepOwnLetters } from './own-letters.ts'

/** How the shots of a clip are framed */
const framedShotsIn = (document: EditorDocument) =>
  mainAssetClips(document).map((clip) => ({
    start: ticksToSeconds(clip.contentInTicks),
    end: ticksToSeconds(contentEndOf(clip)),
    framing: clip,
  }))

/** What the owner has not framed yet is framed as in the new clip; in another shape that is all of it. */
function framedAsIn(next: EditorDocument, own: EditorDocument, cut: EditorDocument) {
  const shots = framedShotsIn(next)
  if (areInOneShape(next, own))
    return frameTakenIn(own, cut, { shots, framingFor: (_, { framing }) => framing })
  const main = mainRowOf(cut)
  const plain = mapRows(cut, (row) => ({
    ...row,
    clips: row.clips.map((item) =>
      row === main && item.kind === 'video'
        ? mergeFields(item, { zoom: undefined, animation: undefined })
        : item,
    ),
  }))
  return applyFramingToMainClips(withCutMaterial(plain, { scenes: [] }), (seconds) => {
    const shot = shots.findLast(({ start }) => start <= seconds) ?? shots[0]
    return shot?.framing ?? null
  })
}

/**
 * A new clip that takes the place of somebody's own: theirs, cut and shaped as the new one is. Whatever they have
 * changed or added by hand follows the cut as it does when they cut it themselves.
 */
export function ownClipAs(next: EditorDocument, versions: Versions): EditorDocument {
  const { own } = versions
  keepOwnLetters(next, versions)
  // Of several films, only one follows the cut of a clip.
  const isOfOne = mainVideoClips(next).length === mainAssetClips(next).length
  if (!isOfOne || mainVideoAssetId(own) !== mainVideoAssetId(next)) return next
  const { display, captions = own.project.captions } = next.project
  const media = new Map([...own.media, ...next.media].map((each) => [each.id, each]))
  const lettered = { ...own, media: [...media.values()], project: { ...own.project, captions } }
  const ranges = keptRanges(next)
  const shown = rebuildToRanges(lettered, ranges, mainTranscript(next))
  // Who has put the scenes in another order by hand keeps that.
  const isAsMade = areScenesInOrder(own, keptRanges(versions.made))
  const cut = isAsMade ? withScenesInOrder(shown, ranges) : shown
  const whole = withItemsOf(next, versions, framedAsIn(next, own, cut))
  const { backgroundColor } = own.project.display
  return { ...whole, project: { ...whole.project, display: { ...display, backgroundColor } } }
}
