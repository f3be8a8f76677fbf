/*
 * Builds the title, description and robots entries for a page from translation keys. Each text is
 * looked for in the resources of the root route's loader data first, and then in the i18n
 * instance. Without a text the title falls back to the product name, and the description is left
 * out.
 */
import type { UIMatch } from 'react-router'

import { PRODUCT_NAME } from '../foundation/configuration/index.ts'
import { type Catalog, getI18n, isSupportedLocale } from '../foundation/locale/index.ts'

export type RouteMetaEntry = { title: string } | { name: 'description' | 'robots'; content: string }

export function buildRouteMeta(
  matches: readonly Pick<UIMatch, 'id' | 'loaderData'>[],
  titleKey: string,
  descriptionKey?: string,
): RouteMetaEntry[] {
  const description = descriptionKey && textOf(matches, descriptionKey)
  return [
    { title: pageTitleOf(textOf(matches, titleKey)) },
    ...(description ? [{ name: 'description', content: description } as const] : []),
    { name: 'robots', content: 'noindex, nofollow' },
  ]
}

export function pageTitleOf(text: string | undefined): string {
  // A page whose text is the product name itself does not show it twice.
  return text && text !== PRODUCT_NAME ? `${text} | ${PRODUCT_NAME}` : PRODUCT_NAME
}

function textOf(
  matches: readonly Pick<UIMatch, 'id' | 'loaderData'>[],
  key: string,
): string | undefined {
  // A key such as 'workspace:search.title' splits into the namespace 'workspace' and the path
  // 'search.title', and is then walked as workspace, search, title.
  const [namespace = '', path = ''] = key.split(':')
  const root = matches.find((match) => match.id === 'root')?.loaderData
  const { resources, locale } = isRootRecord(root) ? root : {}
  // A missing segment, or a string reached too early, gives undefined, which stays undefined to
  // the end of the walk.
  const shipped = [namespace, ...path.split('.')].reduce<Catalog | string | undefined>(
    (entry, segment) => (typeof entry === 'object' ? entry[segment] : undefined),
    resources,
  )
  if (typeof shipped === 'string') return shipped
  if (!isSupportedLocale(locale)) return undefined
  const loaded: unknown = getI18n().getResource(locale, namespace, path)
  return typeof loaded === 'string' ? loaded : undefined
}

/**
 * Proves no more than that there is an object, so textOf still checks the type of what it reads
 * from it.
 */
function isRootRecord(value: unknown): value is { resources?: Catalog; locale?: unknown } {
  return typeof value === 'object' && value !== null
}
