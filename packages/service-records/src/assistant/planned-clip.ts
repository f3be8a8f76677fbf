import { z } from 'zod/mini'

import { countSchema, listOf } from '../limited.ts'
import { partSchema, shownPartSchema } from './clip-story.ts'

export const ASPECTS = ['9:16', '16:9', '1:1'] as const
export type Aspect = (typeof ASPECTS)[number]

/** What people call a clip that shows the best of many stories */
export const COMPILATIONS = ['teaser', 'trailer', 'bestOf', 'summary'] as const
export type Compilation = (typeof COMPILATIONS)[number]

/** A clip that another one shows among others, just as it is, or a story that none has shown yet */
const joinedClipSchema = z.object({
  projectId: z.optional(z.string()),
  title: z.string(),
  /** None of what has still to be looked for */
  parts: listOf(shownPartSchema),
  /** Until somebody has looked: so many stories of what the title names, or the strongest ones */
  sought: z.optional(countSchema),
  /** These are to be others than those that a clip before it shows among several. */
  isOther: z.optional(z.boolean()),
  /** Nor are they to be these. */
  without: z.optional(listOf(partSchema)),
})
export type JoinedClip = z.infer<typeof joinedClipSchema>

/**
 * What a plan does with a clip that is there: it stays, is made anew in another length or shape, or gives way to a new one,
 * if there are any. New ones are named where some differ from the others, and where one is put together of clips that are
 * there, or planned.
 */
export const plannedClipSchema = z.object({
  projectId: z.optional(z.string()),
  becomes: z.enum(['kept', 'changed', 'replaced', 'new', 'joined']),
  /** Its own shape beside others of another */
  aspect: z.optional(z.enum(ASPECTS)),
  /** Its own length, as a request tells it: "about 60 seconds" */
  lasting: z.optional(z.string()),
  /** A changed one stays as long as it is, and a new one as it was told, whatever the request says of others. */
  isAsLong: z.optional(z.boolean()),
  /** What a changed one shows from now on, and how that is told; with `lasting`, no more than that */
  cut: z.optional(
    z.object({
      /** Those of a clip that was put together name their films. */
      parts: listOf(z.partial(shownPartSchema, { mediaId: true })),
      told: z.string(),
    }),
  ),
  /** What a joined one shows, one clip after the other */
  joins: z.optional(listOf(joinedClipSchema)),
  /** It is called by that, and not by what it shows. */
  compilation: z.optional(z.enum(COMPILATIONS)),
  /** A kept one was taken out before, and comes back. */
  isBack: z.optional(z.boolean()),
  /** One that goes leaves its place to nothing new. */
  isOut: z.optional(z.boolean()),
  /** A changed one stays as it is, too. */
  isBeside: z.optional(z.boolean()),
  /** Where it stands among all clips then; otherwise behind the finished ones */
  place: z.optional(z.int()),
  /** Until somebody has looked what it tells: a new one shows the same as the new one before it, in another shape. */
  isAgain: z.optional(z.boolean()),
})
export type PlannedClip = z.infer<typeof plannedClipSchema>
