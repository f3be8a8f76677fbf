import type { Accounts } from '../accounts/accounts.ts'
import type { Authentication } from '../accounts/authentication.ts'
import type { UserEvents } from '../events/user-events.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { isFields, textIn } from '../server/fields.ts'
import { readFields, type ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { Interruptions } from './interruptions.ts'

type Collaborators = {
  accounts: Accounts
  authentication: Authentication
  events: UserEvents
  interruptions: Interruptions
}

/** What tests do to the service from outside; open only where the service was started for it. */
export function createControlRoutes({
  accounts,
  authentication,
  events,
  interruptions,
}: Collaborators): Route[] {
  const post = (path: string, answer: Route['answer']): Route => ({
    method: 'POST',
    path: `/control/${path}`,
    answer,
  })

  const userIn = async (request: ServiceRequest) => {
    const fields = await readFields(request)
    const email = textIn(fields, 'email')
    const account = accounts.all().find((entry) => entry.email === email)
    if (!account) throw new Refusal(404, 'UserNotFoundException')
    return { fields, userId: account.userId }
  }

  return [
    post('handoff-codes', async (request) => {
      const { userId } = await accounts.enter(textIn(await readFields(request), 'email'), '')
      return json({ code: authentication.createHandoffCode(userId) })
    }),
    post('expire-tokens', () => {
      authentication.expireAccessTokens()
      return NO_CONTENT
    }),
    post('end-streams', () => {
      events.endStreams()
      return NO_CONTENT
    }),
    post('events', async (request) => {
      const { fields, userId } = await userIn(request)
      const body = isFields(fields.data) ? fields.data : {}
      events.publish(userId, textIn(fields, 'type'), '', body)
      return NO_CONTENT
    }),
    post('interruptions', async (request) => interruptions.add(await readFields(request))),
  ]
}
