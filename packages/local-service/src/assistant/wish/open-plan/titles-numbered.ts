import { thereIn } from '../clips-wanted/there/stories-known.ts'
import { clipsNumbered } from '../named-clips/clips-described.ts'
import type { Wish } from '../wish.ts'
import { touchedIn } from './open-plan.ts'

/** "Call the first one Salt" and "two more about salt" speak of no clip that is called so already, but "open the evening with Salt" does. */
const OF_NO_CLIP =
  /\b(?:(?:call|(?:re)?name|title)\w*\b[^.!?;]*\S|(?:called|named|titled|title:?)|about|from|(?<!\b(?:open|start|begin|lead|kick|end|close|finish)\w* [^.,;:!?]*)with) ["“'‘]?$/i

const patternOf = (title: string): RegExp => {
  const words = title.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`)
  // One or two words in small letters may be said of anything.
  const isLong = title.split(/\s+/).length > 2
  return new RegExp(
    String.raw`["“'‘]${words}["”'’]|(?<![\p{L}\d])${words}(?![\p{L}\d])(?: (?:one|clip|video)\b)?`,
    isLong ? 'giu' : 'gu',
  )
}

/** Whoever writes two words as they stand in the title of a finished clip may not mean that. */
const FEWEST_WORDS = 3

/** The titles by which people may call clips, and the places of these */
function titlesIn(wish: Wish): Map<string, number[]> {
  const there = thereIn(wish)?.results?.titles ?? []
  const news = wish.isDone ? [] : (wish.foreseen ?? []).filter(({ projectId }) => !projectId)
  const all = [...there, ...news.map(({ title }) => title)]
  const placesOf = (title: string): number[] =>
    all.flatMap((each, at) => (each === title ? at : []))
  const finished = there.filter(
    (title) => title.split(/\s+/).length >= FEWEST_WORDS && placesOf(title).length === 1,
  )
  const named = news.flatMap(({ title, isNamed }) => (isNamed ? title : []))
  return new Map([...finished, ...named].map((title) => [title, placesOf(title)]))
}

/** A message with clips by their numbers, where it calls them by the titles that they have, or that somebody has written in an open plan */
export function withTitlesNumbered(text: string, wish: Wish): string {
  const isBeside = !wish.isDone && thereIn(wish) !== undefined
  if (isBeside && touchedIn(wish).length > 0) return text
  return [...titlesIn(wish)].reduce((all, [title, places]) => {
    return all.replaceAll(patternOf(title), (words, at: number) =>
      OF_NO_CLIP.test(all.slice(0, at)) ? words : clipsNumbered(places),
    )
  }, text)
}
