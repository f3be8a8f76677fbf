import { NUMBER_WORDS } from '../../../english/numbers-said.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import { SHAPE_WORDS } from '../../../requests/index.ts'

/** What says of any clip which one it is among others, and of none what it is about. */
const PLACING = new Set(
  tellingStemsIn(
    `${[...NUMBER_WORDS, ...SHAPE_WORDS].join(' ')} first second third fourth fifth sixth seventh eighth ninth tenth last middle final top bottom new old original early latest recent previous
    before start begin end clip number nr video film version story moment part set good bad
    best strong strongest weak weakest worst boring dull long longer longest short shorter shortest nice like prefer want need get give bring put take go make no not yes
    please pls mean about sorry actually wait really same once twice thing time delete remove rid back restore return undo other rest remain together only also half`,
  ),
)

/** The words that tell what somebody speaks of, without the places of clips. */
export const tellingIn = (words: string): string[] =>
  tellingStemsIn(words).filter((stem) => !PLACING.has(stem) && !/\d/.test(stem))
