import { isJoined } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'

/** Whether a clip was put together of others: it tells no story of its own. */
export const isPutTogether = (projectId: string, facts: Pick<Facts, 'shownIn'>): boolean =>
  isJoined(facts.shownIn(projectId))
