import { listed } from '../english/words.ts'

const FILLERS = listed('and but so well now then oh yes no okay honestly actually because')
/** What begins with these needs the clause that it belongs to. */
const DEPENDENT = listed(
  `who which that whose whom if when while since although though unless until before after once or than as
  where to of in on at for from with without by not`,
)
/** Before these a clause has come to its end. */
const TURNS = listed('because if when while although though unless until since where whenever')
const QUESTIONS = listed('what how why who where when do does did is are can could will would let')
const LINKS = listed('and or but so')
const SUBJECTS = listed(
  'i we you they he she it this that there these those my our your his her their everybody nobody people then the most',
)
/** Before these it often has, but "to look at" and "said that" have not. */
const DETAILS = listed(
  'in on at for from with without during under after before between through which that to as',
)
/** They want something behind them. */
const LEADING_ON = listed(
  `a an the my our your his her its their this these those some any every each no and or but so if as than of to in
  on at for from with without by into onto is are was were be been being am do does did has have had can could will
  would should may might must not very more most all both i we he she they who which that what how why where when
  said says say told tell think thinks thought know knows knew asked ask asks me him us them looked look looking put
  went go goes going come comes came got get gets try tries tried want wants wanted need needs needed just really
  next mean means meant because when while whenever although unless until since
  two three four five six seven eight nine ten twenty thirty forty fifty hundred thousand`,
)

export const plain = (word = ''): string => word.toLowerCase().replace(/[^\p{L}\p{N}'’]/gu, '')

const among =
  (words: Set<string>) =>
  (word: string | undefined): boolean =>
    words.has(plain(word))

export const isFiller = among(FILLERS)
export const isDependent = among(DEPENDENT)
export const isTurn = among(TURNS)
export const isLink = among(LINKS)
export const isSubject = among(SUBJECTS)
export const isDetail = among(DETAILS)
/** Whoever stops after this word has not finished. */
export const leadsOn = among(LEADING_ON)

export const opensClause = (word: string | undefined): boolean =>
  isSubject(word) || isTurn(word) || among(QUESTIONS)(word)
