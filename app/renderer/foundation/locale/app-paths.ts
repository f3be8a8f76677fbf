/*
 * Builds the addresses of the app's pages from named patterns. A caller names a page, the types
 * work out which parameters its pattern needs, and the filled path then gets its language prefix.
 * On the desktop target the prefix is left out, whatever locale the caller passes. Taking a prefix
 * off again is a separate step, so that a current address can be compared with the bare patterns.
 */
import {
  appTarget,
  FALLBACK_LOCALE,
  isSupportedLocale,
  type Locale,
} from '../configuration/index.ts'

/** Pages without a route here belong to the service's website and open in the system browser. */
export const APP_PATHS = {
  index: '/',
  home: '/home',
  projects: '/projects',
  project: '/projects/:projectId',
  projectEditor: '/projects/:projectId/editor',
  assistant: '/assistant',
  assistantConversation: '/assistant/:conversationId',
  conversationResults: '/assistant/:conversationId/results',
  editor: '/editor/:id',
  collection: '/collection/:collectionId',
  generating: '/generating',
  settings: '/settings',
  settingsAdvanced: '/settings/advanced',
  settingsConnections: '/settings/connections',
  settingsHelp: '/settings/help',
  welcome: '/welcome',
  demo: '/demo/:kind',
  demoShowcase: '/showcase/:demoId',
  edited: '/edited/:projectId',
  calendar: '/calendar',
  faqs: '/faqs',
  download: '/download',
  youtubeCookiesHelp: '/help/youtube-cookies',
  maintenance: '/maintenance',
  legalHub: '/legal',
  legal: '/legal/aviso-legal',
  privacy: '/legal/politica-de-privacidad',
  terms: '/legal/condiciones-de-uso',
  cookies: '/legal/cookies',
  aiAccess: '/legal/ai-access',
} as const

export type AppPathName = keyof typeof APP_PATHS

/**
 * Collects the names that follow a colon: '/projects/:projectId/editor' gives projectId and then
 * looks on in '/editor', which adds nothing.
 */
type ParameterOf<Pattern extends string> = Pattern extends `${string}:${infer Name}/${infer Rest}`
  ? Name | ParameterOf<`/${Rest}`>
  : Pattern extends `${string}:${infer Name}`
    ? Name
    : never

/**
 * The parameters may be left out only where the pattern has none: 'home' needs no object, while
 * 'project' demands { projectId: string }.
 */
type PathArguments<Name extends AppPathName> = [ParameterOf<(typeof APP_PATHS)[Name]>] extends [
  never,
]
  ? [parameters?: Record<string, never>, locale?: Locale]
  : [parameters: Record<ParameterOf<(typeof APP_PATHS)[Name]>, string>, locale?: Locale]

export function appPath<Name extends AppPathName>(
  name: Name,
  ...[parameters, locale = FALLBACK_LOCALE]: PathArguments<Name>
): string {
  const pathLocale = appTarget() === 'desktop' ? FALLBACK_LOCALE : locale
  return localizePath(pathLocale, filledPattern(APP_PATHS[name], parameters ?? {}))
}

/** The path as seen in a language: English paths carry no prefix. */
export function localizePath(locale: Locale, path: string): string {
  if (locale === FALLBACK_LOCALE) return path
  // The root gets no trailing slash: in Spanish '/' is '/es', while '/home' is '/es/home'.
  return path === '/' ? `/${locale}` : `/${locale}${path}`
}

/**
 * '/es/home' splits into '', 'es' and 'home' and becomes '/home'; '/es' becomes '/'. A first
 * segment that is no supported locale stays, so '/home' comes back unchanged.
 */
export function stripLocalePrefix(path: string): string {
  const [, first, ...rest] = path.split('/')
  return isSupportedLocale(first) ? `/${rest.join('/')}` : path
}

function filledPattern(pattern: string, parameters: Readonly<Record<string, string>>): string {
  return pattern.replaceAll(/:(\w+)/g, (_, name: string) => {
    const value = parameters[name]
    // A missing value throws here, so that no address goes out with ':projectId' still in it.
    if (value === undefined) throw new Error(`The path ${pattern} needs the parameter ${name}`)
    return value
  })
}
