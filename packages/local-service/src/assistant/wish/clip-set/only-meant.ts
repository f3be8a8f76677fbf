import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withAllNamedGone } from './all-named-gone.ts'
import { withUnspokenUnchanged } from './changes-unspoken.ts'
import { withUnspokenLeft } from './clips-unspoken.ts'
import { withOnlyNamed } from './only-named.ts'
import { withVersionsReplaced } from './versions-replaced.ts'

/** No clip goes or changes that a message doesn't mean, whatever it is taken for. */
export const withOnlyMeant = (there: Wish, next: Wish, written: string, facts: Facts): Wish =>
  withUnspokenUnchanged(
    there,
    withUnspokenLeft(there, withOnlyNamed(there, next, facts), written, facts),
    written,
    facts,
  )

/** And of those that it takes out or exchanges, none is left. */
export const withAllMeant = (there: Wish, next: Wish, written: string, facts: Facts): Wish =>
  withVersionsReplaced(there, withAllNamedGone(there, next, written, facts), written, facts)
