import { clipsNumbered } from '../named-clips/clips-described.ts'
import type { Wish } from '../wish.ts'
import { touchedIn } from './open-plan.ts'

/** "Call the first one Salt" and "two more about salt" speak of no clip that is called so already. */
const OF_NO_CLIP = /\b(?:(?:call|(?:re)?name|title)\w*\b[^.!?;]*\S|about|with|from) ["“'‘]?$/i

const patternOf = (title: string): RegExp => {
  const words = title.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`)
  // One or two words in small letters may be said of anything.
  const isLong = title.split(/\s+/).length > 2
  return new RegExp(
    String.raw`["“'‘]${words}["”'’]|(?<![\p{L}\d])${words}(?![\p{L}\d])(?: (?:one|clip|video)\b)?`,
    isLong ? 'giu' : 'gu',
  )
}

/** A message with the new clips of an open plan by their numbers, where it calls them as somebody has written there */
export function withTitlesNumbered(text: string, plan: Wish): string {
  const there = plan.before?.results?.projectIds.length ?? 0
  if (plan.isDone || !plan.foreseen || (there > 0 && touchedIn(plan).length > 0)) return text
  const news = plan.foreseen.filter(({ projectId }) => !projectId)
  const titles = new Set(news.flatMap(({ title, isNamed }) => (isNamed ? title : [])))
  return [...titles].reduce((all, title) => {
    const places = news.flatMap((each, at) => (each.title === title ? there + at : []))
    return all.replaceAll(patternOf(title), (words, at: number) =>
      OF_NO_CLIP.test(all.slice(0, at)) ? words : clipsNumbered(places),
    )
  }, text)
}
