import { z } from 'zod/mini'

export const creditLotSchema = z.object({
  id: z.nullish(z.union([z.string(), z.number()])),
  source: z.string(),
  credits: z.int(),
  granted: z.nullish(z.int()),
  validFrom: z.nullish(z.string()),
  expiresAt: z.string(),
})
export type CreditLot = z.infer<typeof creditLotSchema>

/** The answer of GET "credits". */
export const creditBalanceSchema = z.object({
  balance: z.int(),
  /** Reserved by running jobs. */
  held: z.int(),
  granted: z.nullish(z.int()),
  expiresAt: z.nullish(z.string()),
  lots: z.array(creditLotSchema),
  nextRefill: z.nullable(z.object({ at: z.string(), credits: z.int() })),
})
export type CreditBalance = z.infer<typeof creditBalanceSchema>

const creditHistoryEntrySchema = z.object({
  type: z.enum(['GRANT', 'CHARGE']),
  at: z.string(),
  credits: z.int(),
  source: z.nullish(z.string()),
  expiresAt: z.nullish(z.string()),
  revokedAt: z.nullish(z.string()),
  operationType: z.nullish(z.string()),
  operationId: z.nullish(z.string()),
  collectionId: z.nullish(z.string()),
})
export type CreditHistoryEntry = z.infer<typeof creditHistoryEntrySchema>

/** The answer of GET "credits/history". */
export const creditHistoryPageSchema = z.object({
  items: z.array(creditHistoryEntrySchema),
  nextCursor: z.nullable(z.string()),
})
export type CreditHistoryPage = z.infer<typeof creditHistoryPageSchema>

export function hasCreditsActivity({ balance, held, lots, nextRefill }: CreditBalance): boolean {
  return balance > 0 || held > 0 || lots.length > 0 || nextRefill !== null
}
