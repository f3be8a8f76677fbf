import type { Answer } from './answer.ts'
import type { ServiceRequest } from './request.ts'

export type Route = {
  method: string
  /** Segments that begin with ":" match one segment, a last one that begins with "*" the rest. */
  path: string
  answer: (request: ServiceRequest) => Answer | Promise<Answer>
}

export type RouteMatch = { route: Route; params: Record<string, string> }
export type RouteTable = { find: (method: string, path: string) => RouteMatch | undefined }

export function createRouteTable(routes: Route[]): RouteTable {
  const rows = routes
    .map((route) => ({ route, segments: route.path.split('/') }))
    .sort((left, right) => compareSegments(left.segments, right.segments))

  return {
    find: (method, path) => {
      const segments = path.split('/')
      for (const row of rows) {
        if (row.route.method !== method) continue
        const params = paramsOf(row.segments, segments)
        if (params) return { route: row.route, params }
      }
      return undefined
    },
  }
}

/** Fixed segments come before open ones, so that ".../limits" is never taken for an id. */
function compareSegments(left: string[], right: string[]): number {
  for (let index = 0; index < Math.min(left.length, right.length); index++) {
    const difference = opennessOf(left[index]!) - opennessOf(right[index]!)
    if (difference !== 0) return difference
  }
  return left.length - right.length
}

const opennessOf = (segment: string): number => [':', '*'].indexOf(segment[0] ?? '') + 1

function paramsOf(pattern: string[], segments: string[]): Record<string, string> | undefined {
  const params: Record<string, string> = {}
  for (const [index, expected] of pattern.entries()) {
    const isRest = expected.startsWith('*')
    const actual = isRest ? segments.slice(index).join('/') : segments[index]
    if (actual === undefined) return undefined
    if (!isRest && !expected.startsWith(':')) {
      if (expected !== actual) return undefined
      continue
    }
    const value = decoded(actual)
    if (!value) return undefined
    params[expected.slice(1)] = value
    if (isRest) return params
  }
  return pattern.length === segments.length ? params : undefined
}

function decoded(text: string): string | undefined {
  try {
    return decodeURIComponent(text)
  } catch {
    return undefined
  }
}
