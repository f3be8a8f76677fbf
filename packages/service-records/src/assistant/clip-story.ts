import { z } from 'zod/mini'

export const stretchSchema = z.object({ startMs: z.number(), endMs: z.number() })
type Stretch = z.infer<typeof stretchSchema>

export const clipStorySchema = z.object({
  sentences: z
    .array(
      z.extend(stretchSchema, {
        text: z.string(),
        isSaid: z.boolean(),
        /** The finished clip that is shown anew says it. */
        wasSaid: z.optional(z.boolean()),
        /** Which clip says it, by its place, of those that one is put together of */
        clip: z.optional(z.int()),
      }),
    )
    .check(z.minLength(1)),
  /** Pauses, which no clip of its plan shows */
  skipped: z.optional(z.array(stretchSchema)),
  /** What a clip of it may be called, the best first, each with the place of the sentence that says so */
  titles: z.optional(z.array(z.object({ text: z.string(), sentence: z.int() }))),
})
/** All that is said in the story of a clip, and what of it the clip says */
export type ClipStory = z.infer<typeof clipStorySchema>

/** What a clip shows, and what it is called by that */
type ToldClip = {
  title: string
  headline: string
  parts: (Stretch & { mediaId: string; isCut?: true; isJoint?: true })[]
  story?: ClipStory
  isExact?: true
}

/** What is left of a stretch without these, which are in their order */
function withoutAll({ startMs, endMs }: Stretch, skipped: Stretch[]): Stretch[] {
  const own = skipped.filter((each) => each.startMs < endMs && each.endMs > startMs)
  const starts = [startMs, ...own.map((each) => each.endMs)]
  const ends = [...own.map((each) => each.startMs), endMs]
  return starts
    .map((start, at) => ({ startMs: start, endMs: ends[at]! }))
    .filter((each) => each.endMs > each.startMs)
}

/** The parts of its film that a story is told in: sentences that follow one another are one. */
export function partsTelling({
  sentences,
  skipped = [],
}: ClipStory): (Stretch & { isCut?: true })[] {
  const stretches = sentences.reduce<Stretch[]>((all, { isSaid, startMs, endMs }, at) => {
    if (!isSaid) return all
    const last = sentences[at - 1]?.isSaid ? all.pop() : undefined
    return [...all, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
  return stretches.flatMap((stretch, place) =>
    withoutAll(stretch, skipped).map((part, at) =>
      place > 0 && at === 0 ? { ...part, isCut: true as const } : part,
    ),
  )
}

/** The places of the sentences that a clip says */
export const placesSaid = ({ story }: Pick<ToldClip, 'story'>): number[] =>
  story?.sentences.flatMap(({ isSaid }, at) => (isSaid ? at : [])) ?? []

/**
 * A clip that says just these sentences of its story, by their places, and is called by what is said in it. Nothing
 * where none of them is left, or where it was put together of several clips.
 */
export function clipSaying<Clip extends ToldClip>(clip: Clip, places: number[]): Clip | undefined {
  const { title, headline, parts, story } = clip
  const said = new Set(places)
  const sentences = story?.sentences.map((each, at) => ({ ...each, isSaid: said.has(at) })) ?? []
  const isJoined = parts.some(({ isJoint }) => isJoint)
  if (!story || isJoined || !sentences.some(({ isSaid }) => isSaid)) return undefined
  if (sentences.every(({ isSaid }, at) => isSaid === story.sentences[at]!.isSaid)) return clip
  const next = { ...story, sentences }
  const name = story.titles?.find(({ sentence }) => said.has(sentence))?.text ?? title
  const { mediaId } = parts[0]!
  return {
    ...clip,
    title: name,
    headline: headline === title ? name : headline,
    parts: partsTelling(next).map((part) => ({ mediaId, ...part })),
    story: next,
    isExact: true,
  }
}
