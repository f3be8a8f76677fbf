import type { Film } from './film.ts'

/** What becomes of the films of a plan where a message names some of them; `all` are those that came for it */
export type Operation = (films: Film[], named: Film[], all: Film[]) => Film[]

export const without: Operation = (films, named) => films.filter((film) => !named.includes(film))
export const reversed: Operation = (films) => films.toReversed()
export const first: Operation = (films, named, all) => [...named, ...without(films, named, all)]
export const last: Operation = (films, named, all) => [...without(films, named, all), ...named]
/** Those that were left out come back to their places, unless somebody wants another order. */
export const added: Operation = (films, named, all) => {
  const isInOrder = all
    .filter((film) => films.includes(film))
    .every((film, at) => film === films[at])
  const joined = [...films, ...without(named, films, all)]
  return isInOrder ? joined.toSorted((one, other) => all.indexOf(one) - all.indexOf(other)) : joined
}
export const only: Operation = (_, named) => named
/** "The late show only" names a film, even beside clips. */
export const alone: Operation = (_, named) => named
/** "Keep the speeches", which had been left out */
export const kept: Operation = (films, named, all) =>
  named.some((film) => films.includes(film)) ? named : added(films, named, all)
export const placedAt =
  (place: number): Operation =>
  (films, named, all) =>
    without(films, named, all).toSpliced(place, 0, ...named)
/** "Take 3 instead of take 1" */
export const instead: Operation = (films, [wanted, gone], all) =>
  films.includes(wanted!)
    ? without(films, [gone!], all)
    : films.map((film) => (film === gone ? wanted! : film))
export const replaced: Operation = (films, [gone, wanted], all) =>
  instead(films, [wanted!, gone!], all)
export const swapped: Operation = (films, [one, other], all) =>
  films.includes(one!) && films.includes(other!)
    ? films.map((film) => (film === one ? other! : film === other ? one! : film))
    : replaced(films, [one!, other!], all)
export const before: Operation = (films, [one, other], all) => {
  const others = without(films, [one!], all)
  return others.toSpliced(Math.max(0, others.indexOf(other!)), 0, one!)
}
export const behind: Operation = (films, [one, other], all) => {
  const others = without(films, [one!], all)
  return others.toSpliced(others.indexOf(other!) + 1 || others.length, 0, one!)
}

export const inMiddle: Operation = (films, named, all) => {
  const others = without(films, named, all)
  return others.toSpliced(Math.ceil(others.length / 2), 0, ...named)
}
