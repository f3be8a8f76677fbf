import type { QueryClient, QueryKey } from '@tanstack/react-query'

import type { UserEvent, UserEventBody, UserEventType } from '../api/index.ts'
import { refreshQuery } from './refresh-query.ts'
import { USER_EVENT_CACHE_RULES } from './user-event-cache-rules.ts'

/** The last applied version by event type and entity, for one run of the stream. */
export type AppliedVersions = Map<string, number>

export function applyUserEvent(
  cache: QueryClient,
  versions: AppliedVersions,
  { type, data }: UserEvent,
): void {
  applyBody(cache, versions, type, data)
}

function applyBody<Type extends UserEventType>(
  cache: QueryClient,
  versions: AppliedVersions,
  type: Type,
  body: UserEventBody<Type>,
): void {
  const rule = USER_EVENT_CACHE_RULES[type]
  const versionKey = `${type}:${rule.entityId(body)}`
  if ((versions.get(versionKey) ?? -Infinity) >= body.version) return
  versions.set(versionKey, body.version)

  if ('apply' in rule) {
    rule.apply(cache, body)
    return
  }
  const mode = rule.mode(body)
  for (const queryKey of rule.queryKeys(body)) {
    if (mode !== 'refetch') mergeInto(cache, queryKey, body)
    // The answer of a running fetch would replace what was merged.
    if (mode !== 'refetch' && cache.isFetching({ queryKey }) > 0) refreshQuery(cache, queryKey)
    else if (mode !== 'merge') void cache.invalidateQueries({ queryKey })
  }
}

function mergeInto(cache: QueryClient, queryKey: QueryKey, body: object): void {
  cache.setQueryData(queryKey, (record: unknown) =>
    isPlainRecord(record) ? { ...record, ...withoutNullLists(body) } : record,
  )
}

/** A run's event without projects says null where the record always has a list. */
function withoutNullLists(body: object): object {
  if (!('projectIds' in body) || body.projectIds) return body
  const { projectIds: _, ...others } = body
  return others
}

function isPlainRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
