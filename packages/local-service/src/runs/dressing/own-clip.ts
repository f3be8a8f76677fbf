import {
  type EditorDocument,
  mainRowOf,
  mergeFields,
  ticksToSeconds,
} from '@kavrix/editor-document'
import {
  applyFramingToMainClips,
  contentEndOf,
  type FilmOrder,
  frameTakenIn,
  isInOrder,
  keptRangeOf,
  keptRanges,
  mainAssetClips,
  mainTranscript,
  mainVideoClips,
  mapRows,
  rebuildToRanges,
  withCutMaterial,
  withFilmInOrder,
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

/** A clip without what it shows of other films than this one, as far as that is known */
const withoutFilms = (document: EditorDocument, isOther: (film: string) => boolean) =>
  mapRows(document, (row) =>
    row === mainRowOf(document)
      ? {
          ...row,
          clips: row.clips.filter((item) => item.kind !== 'video' || !isOther(item.video.assetId)),
        }
      : row,
  )

const filmsIn = (document: EditorDocument): string[] =>
  mainVideoClips(document).map(({ video }) => video.assetId)

/** The film that somebody's clip mostly shows, of those that the next one shows, too */
function filmOfBoth(own: EditorDocument, next: EditorDocument): string | undefined {
  const wanted = new Set(filmsIn(next))
  const shots = Map.groupBy(filmsIn(own), (film) => film)
  const shared = [...shots.values()].filter(([film]) => wanted.has(film!))
  return shared.toSorted((one, other) => other.length - one.length)[0]?.[0]
}

/** Who has put the scenes in another order by hand keeps that: what is of other films stands behind them. */
function orderOf(next: EditorDocument, { made, own }: Versions, film: string): FilmOrder {
  const clips = mainVideoClips(next)
  const others = clips.filter(({ video }) => video.assetId !== film)
  return isInOrder(own, keptRanges(made))
    ? clips.map((clip) => (others.includes(clip) ? clip : keptRangeOf(clip)))
    : [{ startTime: 0, endTime: Infinity }, ...others]
}

/**
 * A new clip that takes the place of somebody's own: theirs, cut and shaped as the new one is. Whatever they have
 * changed or added by hand follows the cut as it does when they cut it themselves.
 */
export function ownClipAs(next: EditorDocument, versions: Versions): EditorDocument {
  keepOwnLetters(next, versions)
  const film = filmOfBoth(versions.own, next)
  if (!film) return next
  const isOther = (each: string): boolean => each !== film
  // What came with the clip from other films comes anew.
  const others = filmsIn(versions.made).filter(isOther)
  const own = withoutFilms(versions.own, (each) => others.includes(each))
  const [made, ofFilm] = [versions.made, next].map((each) => withoutFilms(each, isOther)) as [
    EditorDocument,
    EditorDocument,
  ]
  const { display, captions = own.project.captions } = next.project
  const media = new Map([...own.media, ...next.media].map((each) => [each.id, each]))
  const lettered = { ...own, media: [...media.values()], project: { ...own.project, captions } }
  const cut = rebuildToRanges(lettered, keptRanges(ofFilm), mainTranscript(ofFilm))
  const order = orderOf(next, { made, own }, film)
  const whole = withItemsOf(next, versions, withFilmInOrder(framedAsIn(ofFilm, own, cut), order))
  const { backgroundColor } = own.project.display
  return { ...whole, project: { ...whole.project, display: { ...display, backgroundColor } } }
}
