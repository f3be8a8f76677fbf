/*
 * Checks the variables that the build baked in and gives them types. parseBuildEnvironment
 * validates them together and names those that fail, while readBuildEnv hands out a single raw
 * value without the schema. Lists arrive as text with commas and pass through small piped schemas,
 * which split and trim them before their entries are checked.
 */
import { z } from 'zod/mini'

/**
 * One unknown name fails the whole VITE_FEATURES variable; it isn't skipped.
 */
const KNOWN_FEATURES = ['assistant', 'projects', 'credits'] as const
export type Feature = (typeof KNOWN_FEATURES)[number]

const INTERNAL_DOMAIN_PATTERN = /^@[a-z0-9.-]+\.[a-z]{2,}$/

const url = z.url()

const entries = z.pipe(z.string(), z.transform(entriesOf))
/**
 * Blanks are dropped before the names are checked, so a trailing comma does no harm and a text of
 * commas and spaces becomes an empty list.
 */
const filledEntries = z.pipe(
  entries,
  z.transform((list) => list.filter((entry) => entry !== '')),
)
const toLowerCase = z.transform((list: string[]) => list.map((entry) => entry.toLowerCase()))

const featureList = z.pipe(filledEntries, z.array(z.enum(KNOWN_FEATURES)))
const internalAccounts = z.pipe(filledEntries, toLowerCase)
/**
 * Built on entries, not on filledEntries: a trailing comma leaves a blank entry, which fails the
 * pattern and with it the variable.
 */
const internalDomains = z.pipe(
  z.pipe(entries, toLowerCase),
  z.array(z.string().check(z.regex(INTERNAL_DOMAIN_PATTERN))).check(z.minLength(1)),
)

/**
 * A variable without an optional wrapper must be present, or the parse fails. Keys that aren't
 * listed, such as Vite's own MODE, are left out of the result and cause no error.
 */
const buildEnvironmentSchema = z.object({
  VITE_API_BASE: z.optional(url),
  VITE_FEATURES: z.optional(featureList),
  VITE_CDN_BASE_URL: url,
  VITE_STATIC_ASSETS_BASE: z.optional(url),
  VITE_FONT_STYLESHEET_BASE: z.optional(url),
  VITE_SUPPORT_EMAIL: z.optional(z.string()),
  VITE_INTERNAL_EMAIL_DOMAINS: internalDomains,
  VITE_INTERNAL_ACCOUNT_EMAILS: z.optional(internalAccounts),
  VITE_WEB_URL: z.optional(url),
  VITE_PUBLIC_WEB_URL: z.optional(url),
  VITE_OAUTH_RELAY_BASE: z.optional(url),
  VITE_GOOGLE_CLIENT_ID: z.optional(z.string()),
  VITE_GOOGLE_ANALYTICS_ID: z.optional(z.string()),
  VITE_TWITCH_CLIENT_ID: z.optional(z.string()),
  VITE_TIKTOK_CLIENT_ID: z.optional(z.string()),
  VITE_INSTAGRAM_CLIENT_ID: z.optional(z.string()),
  VITE_BUILD_TARGET: z.optional(z.string()),
  VITE_ERROR_REPORT_DSN: z.optional(z.string()),
  // These two change nothing here. Environments that serve other builds too may hold them.
  VITE_DESKTOP_DOWNLOADS_URL: z.optional(url),
  VITE_DEPLOYMENT_ENVIRONMENT: z.optional(z.enum(['development', 'preview', 'production'])),
})

/** Read as they are, where they are needed; each may be missing. */
const SINGLE_SETTINGS = [
  'VITE_STORAGE_HOST',
  'VITE_CATALOG_BUCKET',
  'VITE_MEDIA_BUCKET',
  'VITE_PRODUCT_ANALYTICS_TOKEN',
  'VITE_GOOGLE_TAG_MANAGER_ID',
  'VITE_TAG_MANAGER_URL',
  'VITE_SITE_TAG_URL',
  'VITE_CONSENT_GROUP_ID',
  'VITE_CONSENT_SCRIPT_URL',
  'VITE_SESSION_ANALYTICS_TOKEN',
  'VITE_SESSION_ANALYTICS_URL',
  'VITE_AFFILIATE_ACCOUNT_ID',
  'VITE_AFFILIATE_API_URL',
  'VITE_AFFILIATE_SCRIPT_URL',
  'VITE_PAGE_VIEW_EVENT',
  'VITE_TRACKING_PLAN_GUIDE_URL',
] as const

/**
 * A setting that is read singly has to be listed in SINGLE_SETTINGS, or the call to readBuildEnv
 * doesn't compile.
 */
export type BuildKey = keyof typeof buildEnvironmentSchema.shape | (typeof SINGLE_SETTINGS)[number]
export type BuildEnvironment = z.output<typeof buildEnvironmentSchema>

export class InvalidEnvironmentError extends Error {
  override readonly name = 'InvalidEnvironmentError'
  readonly variables: string[]

  constructor(variables: string[]) {
    super(`Missing or invalid environment variables: ${variables.join(', ')}`)
    this.variables = variables
  }
}

export function parseBuildEnvironment(values: Record<string, unknown>): BuildEnvironment {
  // Blank values go before the schema sees them. An optional address left blank would otherwise
  // fail as an invalid URL; now it falls to its default, and a required one is reported.
  const present = Object.entries(values).filter(([, value]) => value !== '')
  const parsed = buildEnvironmentSchema.safeParse(Object.fromEntries(present))
  if (parsed.success) return parsed.data
  // The first part of an issue's path is the variable, later parts are positions in a list. Two
  // bad features give two issues, and the Set leaves one name.
  const failing = parsed.error.issues.map((issue) => String(issue.path[0]))
  throw new InvalidEnvironmentError([...new Set(failing)])
}

/** The raw value that the build baked in under a key; empty texts count as absent. */
export function readBuildEnv(key: BuildKey): string | undefined {
  const value: unknown = rawBuildEnvironment()[key]
  return typeof value === 'string' && value !== '' ? value : undefined
}

/**
 * Vite fills import.meta.env; where it is undefined, the empty object keeps lookups from throwing.
 */
export function rawBuildEnvironment(): Record<string, unknown> {
  return import.meta.env ?? {}
}

function entriesOf(text: string): string[] {
  return text.split(',').map((entry) => entry.trim())
}
