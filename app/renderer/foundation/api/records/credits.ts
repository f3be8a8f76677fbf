/*
 * Describes a user's credits: the present balance with the lots behind it, and a history read page
 * by page with a cursor. Amounts are whole numbers, so a fractional one fails to parse.
 */
import { z } from 'zod'

export const creditLotSchema = z.object({
  id: z.union([z.string(), z.number()]).nullish(),
  source: z.string(),
  credits: z.int(),
  granted: z.int().nullish(),
  validFrom: z.string().nullish(),
  expiresAt: z.string(),
})
export type CreditLot = z.infer<typeof creditLotSchema>

/** The answer of GET "credits". */
export const creditBalanceSchema = z.object({
  balance: z.int(),
  /** Reserved by running jobs. */
  held: z.int(),
  granted: z.int().nullish(),
  expiresAt: z.string().nullish(),
  lots: z.array(creditLotSchema),
  nextRefill: z.object({ at: z.string(), credits: z.int() }).nullable(),
})
export type CreditBalance = z.infer<typeof creditBalanceSchema>

/**
 * Grants and charges share one shape, so the fields that may belong to just one of them accept
 * null or absence.
 */
const creditHistoryEntrySchema = z.object({
  type: z.enum(['GRANT', 'CHARGE']),
  at: z.string(),
  credits: z.int(),
  source: z.string().nullish(),
  expiresAt: z.string().nullish(),
  revokedAt: z.string().nullish(),
  operationType: z.string().nullish(),
  operationId: z.string().nullish(),
  collectionId: z.string().nullish(),
})
export type CreditHistoryEntry = z.infer<typeof creditHistoryEntrySchema>

/** The answer of GET "credits/history". */
export const creditHistoryPageSchema = z.object({
  items: z.array(creditHistoryEntrySchema),
  nextCursor: z.string().nullable(),
})
export type CreditHistoryPage = z.infer<typeof creditHistoryPageSchema>

/**
 * One sign is enough: with a balance of 0, nothing held and no lots, a planned refill still gives
 * true.
 */
export function hasCreditsActivity({ balance, held, lots, nextRefill }: CreditBalance): boolean {
  return balance > 0 || held > 0 || lots.length > 0 || nextRefill !== null
}
