import { z } from 'zod/mini'

/** Ten times as much as plans hold of films that last for hours */
export const MOST_LISTED = 10_000

/** How many things somebody wants: as many as a list may hold. */
export const countSchema = z.int().check(z.gte(0), z.lte(MOST_LISTED))

/** A list that somebody may have made up: one that is too long is refused before anything in it is read. */
export const listOf = <Element extends z.ZodMiniType>(element: Element) =>
  z.pipe(z.array(z.unknown()).check(z.maxLength(MOST_LISTED)), z.array(element))
