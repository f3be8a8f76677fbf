import type { Facts } from '../facts.ts'

/** Whether an older version of a clip lacks what its owner has changed there since */
export function lacksOwnWork(old: string, id: string, { ownWorkIn }: Facts): boolean {
  const work = ownWorkIn(id)
  return work !== undefined && ownWorkIn(old) !== work
}
