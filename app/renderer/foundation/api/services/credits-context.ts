import { creditBalanceSchema, creditHistoryPageSchema } from '@kavrix/service-records'

import { checkedBy } from '../answer.ts'
import type { ApiTransport } from '../api-transport.ts'

export function createCreditsContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    balance: () => http.get('credits').then(checkedBy(creditBalanceSchema)),

    history: ({ cursor, limit }: { cursor?: string | null; limit: number }) =>
      http
        .get('credits/history', { query: { cursor, limit } })
        .then(checkedBy(creditHistoryPageSchema)),
  }
}
