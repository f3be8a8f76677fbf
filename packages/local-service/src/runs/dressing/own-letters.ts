import { isDeepStrictEqual } from 'node:util'

import { fittedHeadline, type TextDefinition, withEvenLines } from '@kavrix/editor-document'

import { HEADLINE } from '../../projects/clip-document.ts'

type Word = { startTicks: number; endTicks: number }
type Captions = { transcripts?: Record<string, Word[]> } & Record<string, unknown>
type Row = { id: string; clips: { id?: string; text?: TextDefinition }[] }

/** As much of a document as has letters */
export type LetteredDocument = {
  project?: {
    display?: { width: number; height: number }
    captions?: Captions
    timeline: { layers: Row[]; layersAboveCaptions?: Row[] }
  }
}

/** A clip as the assistant has made it, and as its owner has left it */
export type Versions = { made: LetteredDocument; own: LetteredDocument }

const headlineIn = ({ project }: LetteredDocument) =>
  [...(project?.timeline.layers ?? []), ...(project?.timeline.layersAboveCaptions ?? [])]
    .flatMap(({ clips }) => clips)
    .find(({ id }) => id === HEADLINE.clipId)

/** Words as their owner has corrected them, and those that were heard beside them */
function withOwnWords(words: Word[], own: Word[]): Word[] {
  const isOwn = ({ startTicks, endTicks }: Word): boolean => {
    const middle = (startTicks + endTicks) / 2
    return own.some((word) => word.startTicks <= middle && middle <= word.endTicks)
  }
  return [...own, ...words.filter((word) => !isOwn(word))].toSorted(
    (one, other) => one.startTicks - other.startTicks,
  )
}

function keepCaptions(next: Captions, made: Captions, own: Captions): void {
  for (const field of new Set([...Object.keys(made), ...Object.keys(own)])) {
    if (field === 'transcripts') continue
    const isOwn = !isDeepStrictEqual(own[field], made[field])
    if (isOwn && isDeepStrictEqual(next[field], made[field])) next[field] = own[field]
  }
  for (const [film, words] of Object.entries(own.transcripts ?? {})) {
    const heard = next.transcripts?.[film]
    const isOwn = !isDeepStrictEqual(words, made.transcripts?.[film])
    if (heard && isOwn) next.transcripts![film] = withOwnWords(heard, words)
  }
}

function keepHeadline(next: LetteredDocument, { made, own }: Versions): void {
  const [before, text] = [made, own].map((each) => headlineIn(each)?.text)
  const headline = headlineIn(next)
  const display = next.project?.display
  if (!headline?.text || !display || isDeepStrictEqual(text, before)) return
  const value = text?.value.replaceAll(/\s+/g, ' ').trim()
  if (text && value) {
    const style = { ...text.style, wrap: headline.text.style.wrap }
    const whole = [{ start: 0, end: value.length, style: text.runs[0]?.style ?? {} }]
    const runs = value.length === text.value.length ? text.runs : whole
    headline.text = withEvenLines(fittedHeadline({ ...text, value, runs, style }, display))
    return
  }
  for (const row of next.project!.timeline.layers)
    row.clips = row.clips.filter((clip) => clip !== headline)
}

/**
 * What somebody has written or dressed by hand in a clip is theirs also in the one that takes its place, except for
 * what that was ordered to have otherwise.
 */
export function keepOwnLetters(next: LetteredDocument, versions: Versions): void {
  const { captions: made } = versions.made.project ?? {}
  const { captions: own } = versions.own.project ?? {}
  if (next.project?.captions && made && own) keepCaptions(next.project.captions, made, own)
  keepHeadline(next, versions)
}
