import { isDeepStrictEqual } from 'node:util'

import {
  allLayers,
  type CaptionStyle,
  type CaptionWord,
  type EditorDocument,
  fittedHeadline,
  type TextClip,
  withEvenLines,
} from '@kavrix/editor-document'

import { HEADLINE } from '../../projects/clip-document.ts'
import { areInOneShape, type Versions } from './clip-versions.ts'

const headlineIn = ({ project }: EditorDocument): TextClip | undefined =>
  allLayers(project)
    .flatMap(({ clips }) => clips)
    .filter((item) => item.kind === 'text')
    .find(({ id }) => id === HEADLINE.clipId)

/** Words as their owner has corrected them, and those that were heard beside them */
export function withOwnWords(words: CaptionWord[], own: CaptionWord[]): CaptionWord[] {
  const isOwn = ({ startTicks, endTicks }: CaptionWord): boolean => {
    const middle = (startTicks + endTicks) / 2
    return own.some((word) => word.startTicks <= middle && middle <= word.endTicks)
  }
  return [...own, ...words.filter((word) => !isOwn(word))].toSorted(
    (one, other) => one.startTicks - other.startTicks,
  )
}

type Captions = Record<'next' | 'made' | 'own', CaptionStyle>

function keepCaptions({ next, made, own }: Captions, isInShape: boolean): void {
  const fields = Object.keys({ ...made, ...own }) as (keyof CaptionStyle)[]
  for (const field of fields) {
    if (field === 'transcripts' || isDeepStrictEqual(own[field], made[field])) continue
    // Where they stand depends on the faces, which nobody has ordered to be others.
    const isPlace = isInShape && field === 'placement'
    if (isPlace || isDeepStrictEqual(next[field], made[field]))
      Object.assign(next, { [field]: own[field] })
  }
  for (const [film, words] of Object.entries(own.transcripts)) {
    const heard = next.transcripts[film]
    const isOwn = !isDeepStrictEqual(words, made.transcripts[film])
    if (heard && isOwn) next.transcripts[film] = withOwnWords(heard, words)
  }
}

function keepHeadline(next: EditorDocument, { made, own }: Versions): void {
  const [before, text] = [made, own].map((each) => headlineIn(each)?.text)
  const headline = headlineIn(next)
  if (!headline || isDeepStrictEqual(text, before)) return
  const value = text?.value.replaceAll(/\s+/g, ' ').trim()
  if (text && value) {
    const style = { ...text.style, wrap: headline.text.style.wrap }
    const whole = [{ start: 0, end: value.length, style: text.runs[0]?.style ?? {} }]
    const runs = value.length === text.value.length ? text.runs : whole
    const { display } = next.project
    headline.text = withEvenLines(fittedHeadline({ ...text, value, runs, style }, display))
    return
  }
  for (const row of next.project.timeline.layers)
    row.clips = row.clips.filter((clip) => clip !== headline)
}

/**
 * What somebody has written or dressed by hand in a clip is theirs also in the one that takes its place, except for
 * what that was ordered to have otherwise.
 */
export function keepOwnLetters(next: EditorDocument, versions: Versions): void {
  const { captions } = next.project
  const { captions: made } = versions.made.project
  const { captions: own } = versions.own.project
  if (captions && made && own)
    keepCaptions({ next: captions, made, own }, areInOneShape(next, versions.own))
  keepHeadline(next, versions)
}
