/*
 * Tells which clips show a part of a film, and which say certain words, before the planned ones
 * exist. The stories of a plan are read as if they were finished clips, and their answers are
 * joined with those of the clips that stay.
 */
import { type Part, wordsWithin } from '../../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import type { OpenQuestions } from '../reply.ts'
import { clipsSayingOf, showsMostOf } from './contents-told.ts'
import { textsOf } from './passages-told.ts'

/**
 * A story without parts counts as one, from its start to its end.
 */
const partsOf = ({ mediaId, startMs, endMs, parts = [{ startMs, endMs }] }: ToldStory): Part[] =>
  parts.map((part) => ({ ...part, mediaId }))

type Clips = Pick<OpenQuestions, 'clipWith' | 'clipsSaying'>

/** What a plan makes, and what stays beside that */
export const together = (made: Clips, staying: Clips): Clips => ({
  clipWith: (part) => made.clipWith(part) ?? staying.clipWith(part),
  clipsSaying: (words) => {
    const [own, others] = [made.clipsSaying(words), staying.clipsSaying(words)]
    // The sides are not added up: with one word said here and another there, isAny is true and all
    // stays empty.
    return { all: [...own.all, ...others.all], isAny: own.isAny || others.isAny }
  },
})

/** What a plan will show, as if its clips were there */
export const ofStories = (stories: ToldStory[], heard: HeardVideo[]): Clips => ({
  clipWith: (part) =>
    stories.find((story) => partsOf(story).some((each) => showsMostOf(each, part)))?.title,
  clipsSaying: clipsSayingOf(
    stories.map((story) => ({
      title: story.title,
      said: () =>
        heard
          .filter(({ source }) => source.mediaId === story.mediaId)
          .flatMap((video) =>
            partsOf(story).flatMap((part) => textsOf(wordsWithin(wordsIn(video), part))),
          )
          .join(' '),
    })),
  ),
})
