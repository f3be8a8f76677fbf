import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withFilmsBefore } from './clips-meant.ts'

/** What is wanted of each film that came into a chat, or of several together: what was spoken of last comes first. */
export const wishesIn = (wish?: Wish): Wish[] => (wish ? [wish, ...wishesIn(wish.before)] : [])

export const isMade = (wish: Wish): boolean => wish.isDone === true && wish.made !== undefined

const without = (wish: Wish, gone: Wish): Wish | undefined =>
  wish === gone ? wish.before : { ...wish, before: wish.before && without(wish.before, gone) }

/** With what somebody speaks of now before all others */
export const speakingOf = (wish: Wish, meant: Wish): Wish =>
  wish === meant ? wish : { ...meant, before: without(wish, meant), order: wish.order }

/** Clips of several films, counted together */
export function together(wish: Wish, [first, ...others]: Wish[], facts: Facts): Wish {
  const rest = [first!, ...others].reduce<Wish | undefined>(
    (left, set) => left && without(left, set),
    wish,
  )
  const chain = others.reduceRight<Wish | undefined>(
    (before, set) => ({ ...set, before }),
    undefined,
  )
  const all = withFilmsBefore({ ...first!, before: chain }, facts)
  const media = [...new Set([first!, ...others].toReversed().flatMap((set) => set.media ?? []))]
  return { ...all, media, newest: all.made, before: rest, order: wish.order }
}
