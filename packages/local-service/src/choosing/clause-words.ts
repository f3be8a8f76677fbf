import { listed } from '../english/words.ts'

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

/** Whoever stops after this word has not finished. */
export const leadsOn = (word: string | undefined): boolean => LEADING_ON.has(plain(word))
