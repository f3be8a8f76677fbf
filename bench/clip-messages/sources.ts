/*
 * Pairs wanted clips with those that are there, unchanged ones first. With story 3 there in 9:16
 * and 16:9, a wanted 1:1 leaves the 9:16 to whoever wants just that.
 */
import type { Clip } from './clip.ts'
import type { WantedClip } from './notation.ts'

export const isAsItIs = ({ story, aspect, length, lines }: WantedClip, clip: Clip): boolean =>
  story === clip.story && aspect === clip.aspect && !length && !lines

/** Which of the clips that are there each wanted one is made of; none for new ones */
export function sourcesOf(wanted: WantedClip[], there: Clip[]): Map<WantedClip, Clip> {
  const sources = new Map<WantedClip, Clip>()
  for (const want of wanted) {
    const used = new Set(sources.values())
    const same = there.find((clip) => !used.has(clip) && isAsItIs(want, clip))
    if (same) sources.set(want, same)
  }
  for (const want of wanted.filter((each) => !sources.has(each))) {
    const used = new Set(sources.values())
    const ofStory = there.filter(({ story }) => story === want.story)
    // One clip may be the source of several once its story has no unused one left.
    const source = ofStory.find((clip) => !used.has(clip)) ?? ofStory[0]
    if (source) sources.set(want, source)
  }
  return sources
}
