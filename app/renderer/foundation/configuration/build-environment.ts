import { z } from 'zod'

export const KNOWN_FEATURES = ['assistant', 'projects', 'credits'] as const
export type Feature = (typeof KNOWN_FEATURES)[number]

const INTERNAL_DOMAIN_PATTERN = /^@[a-z0-9.-]+\.[a-z]{2,}$/

const url = z.url()

const featureList = z
  .string()
  .transform(filledEntriesOf)
  .pipe(z.array(z.enum(KNOWN_FEATURES)))

const internalDomains = z
  .string()
  .transform((text) => entriesOf(text).map((entry) => entry.toLowerCase()))
  .pipe(z.array(z.string().regex(INTERNAL_DOMAIN_PATTERN)).min(1))

const internalAccounts = z.string().transform((text) => filledEntriesOf(text.toLowerCase()))

export const buildEnvironmentSchema = z.object({
  VITE_API_BASE: url.optional(),
  VITE_FEATURES: featureList.optional(),
  VITE_CDN_BASE_URL: url,
  VITE_STATIC_ASSETS_BASE: url.optional(),
  VITE_INTERNAL_EMAIL_DOMAINS: internalDomains,
  VITE_INTERNAL_ACCOUNT_EMAILS: internalAccounts.optional(),
  VITE_WEB_URL: url.optional(),
  VITE_PUBLIC_WEB_URL: url.optional(),
  VITE_OAUTH_RELAY_BASE: url.optional(),
  VITE_GOOGLE_CLIENT_ID: z.string().optional(),
  VITE_GOOGLE_ANALYTICS_ID: z.string().optional(),
  VITE_TWITCH_CLIENT_ID: z.string().optional(),
  VITE_TIKTOK_CLIENT_ID: z.string().optional(),
  VITE_INSTAGRAM_CLIENT_ID: z.string().optional(),
  VITE_DESKTOP_DOWNLOADS_URL: url.optional(),
  VITE_DEPLOYMENT_ENVIRONMENT: z.enum(['development', 'preview', 'production']).optional(),
  VITE_BUILD_TARGET: z.string().optional(),
  VITE_ERROR_REPORT_DSN: z.string().optional(),
})

export type BuildKey = `VITE_${string}`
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
  const present = Object.entries(values).filter(([, value]) => value !== '')
  const parsed = buildEnvironmentSchema.safeParse(Object.fromEntries(present))
  if (parsed.success) return parsed.data
  const failing = parsed.error.issues.map((issue) => String(issue.path[0]))
  throw new InvalidEnvironmentError([...new Set(failing)])
}

/** The raw value that the build baked in under a key; empty texts count as absent. */
export function readBuildEnv(key: BuildKey): string | undefined {
  const value: unknown = rawBuildEnvironment()[key]
  return typeof value === 'string' && value !== '' ? value : undefined
}

export function rawBuildEnvironment(): Record<string, unknown> {
  return import.meta.env ?? {}
}

function entriesOf(text: string): string[] {
  return text.split(',').map((entry) => entry.trim())
}

function filledEntriesOf(text: string): string[] {
  return entriesOf(text).filter((entry) => entry !== '')
}
