import { listed, stemOf } from '../english/words.ts'

const MONEY = new Set(
  [...listed('money price cost payment finance financial fee budget expense')].map(stemOf),
)
/** But neither "12 per cent" nor "a pound of flour" */
const SUM =
  /[€£$]|\b(?:euros?|dollars?|bucks|quid|pence|(?<!per )cents?|pounds?(?! (?:of|something)\b))\b/i

export const isOfMoney = ({ stems }: { stems: string[] }): boolean =>
  stems.some((stem) => MONEY.has(stem))

/** Whoever names a sum speaks of money, in whatever words. */
export const namesSum = (text: string): boolean => SUM.test(text)
