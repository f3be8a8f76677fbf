import type { Reading } from '../../../requests/index.ts'
import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { CLIP } from './places-together.ts'
import { entriesOf, isAmong } from './planned-entries.ts'
import { isShownIn, storyNamed } from './stories-found.ts'

/** Whether a message names a new clip of a plan that stands beside the one which is put together */
export function namesBeside(plan: Wish, { passages }: Reading, facts: Facts): boolean {
  const joins = plan.clips?.flatMap((clip) => clip.joins ?? []) ?? []
  const news = plan.isDone ? [] : entriesOf(plan).filter(isNew)
  return passages.some(({ text }) => {
    const story = news.length > 0 ? storyNamed(text, facts) : undefined
    const own = story && { title: '', parts: [story] }
    return (
      own !== undefined &&
      news.some((each) => isAmong(each, [own])) &&
      !joins.some((each) => isShownIn(each, story!))
    )
  })
}

/** "The second one wide": of a first plan, the clip that is put together is "it". */
export function withJoinedMeant(text: string, plan: Wish, facts: Facts): string {
  if (plan.isDone || thereIn(plan) || !plan.clips?.some(({ joins }) => joins)) return text
  const planned = entriesOf(plan)
  const { clips } = clipsNamedOf(plan, facts)
  return text.replaceAll(CLIP, (name) => {
    const places = placesNamed(name, clips)
    return places.length === 1 && planned[places[0]!]?.joins ? 'it' : name
  })
}
