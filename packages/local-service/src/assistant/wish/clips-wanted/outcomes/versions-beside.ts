import type { ClipsAfter, StoryAfter } from '@kavrix/request-reader'

import { SHAPE, shapeIn } from '../../../../requests/index.ts'
import { SHAPES } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'

const TOO = String.raw`\b(?:too|also|as well)\b`
/** "Square goat too", "also the goat in square", but not "the letter in square, the goat too" */
const SHAPED_TOO = new RegExp(
  String.raw`\b(?<early>${SHAPE})\b[^,.;:!?]*${TOO}|${TOO}[^,.;:!?]*\b(?<late>${SHAPE})\b`,
  'i',
)

/**
 * One more shape takes none from a clip that is there in several, and where some of those that get it stay in their old one,
 * all do: "the organ and the letter wide too".
 */
export function withVersionsBeside(
  after: ClipsAfter,
  text: string,
  stories: Pick<Story, 'known'>[],
): ClipsAfter {
  const { early, late } = SHAPED_TOO.exec(text)?.groups ?? {}
  const aspect = shapeIn(early ?? late ?? '')
  if (!aspect) return after
  const shape = SHAPES[aspect]
  const isNew = ({ shapes }: StoryAfter, at: number): boolean => {
    const { there } = stories[at]!.known
    return there.length > 0 && shapes.includes(shape) && !there.includes(shape)
  }
  const isAnyBeside = after.stories.some(
    (story, at) =>
      isNew(story, at) && stories[at]!.known.there.every((each) => story.shapes.includes(each)),
  )
  return {
    ...after,
    stories: after.stories.map((story, at) => {
      const { there } = stories[at]!.known
      return isNew(story, at) && (isAnyBeside || there.length > 1)
        ? { ...story, shapes: [...new Set([...there, ...story.shapes])] }
        : story
    }),
  }
}
