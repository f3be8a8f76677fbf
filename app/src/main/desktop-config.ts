/*
 * Turns the raw values of a build into a checked configuration and derives addresses and the
 * Google client from it. `desktopConfig` does the parsing, and the other functions take its
 * result, so they can rely on well-formed URLs and trimmed credentials. An empty text counts as
 * missing before a default or an optional field is considered.
 */
import { z } from 'zod'

import { type BuildValues, emptyAsMissing } from './build-values.ts'

const DEFAULT_WEB_URL = 'https://service.localhost:47600'
const DEFAULT_API_BASE = 'https://service.localhost:47600/api'

const SIGN_IN_PATH = '/desktop/sign-in'

const optionalUrl = z.preprocess(emptyAsMissing, z.url().optional())
/**
 * Trimming comes before the length check, so a text of blanks is refused rather than kept as an
 * empty credential.
 */
const optionalCredential = z.preprocess(emptyAsMissing, z.string().trim().min(1).optional())

/**
 * `isMacBuildSigned` is true for the exact text 'true'; a missing value, 'TRUE' or '1' gives false
 * without an error.
 */
const desktopConfigSchema = z.object({
  webUrl: z.preprocess(emptyAsMissing, z.url().default(DEFAULT_WEB_URL)),
  apiBase: z.preprocess(emptyAsMissing, z.url().default(DEFAULT_API_BASE)),
  cdnBaseUrl: optionalUrl,
  errorReportDsn: optionalUrl,
  googleDesktopClientId: optionalCredential,
  googleDesktopClientSecret: optionalCredential,
  isMacBuildSigned: z
    .string()
    .optional()
    .transform((text) => text === 'true'),
})

/**
 * The output side of the schema: defaults are filled in and `isMacBuildSigned` is a boolean.
 */
export type DesktopConfig = z.output<typeof desktopConfigSchema>

export type GoogleDesktopClient = { clientId: string; clientSecret: string }

/**
 * Throws when a value is malformed, and the error names its key.
 */
export const desktopConfig = (values: BuildValues): DesktopConfig =>
  desktopConfigSchema.parse(values)

/** The servers that the page itself talks to. */
export const serviceOriginsOf = ({
  apiBase,
  cdnBaseUrl,
  errorReportDsn,
}: DesktopConfig): string[] =>
  [apiBase, cdnBaseUrl, errorReportDsn]
    .filter((address) => address !== undefined)
    .map((address) => new URL(address).origin)

/** The path begins with exactly one "/", so the address keeps the website's host. */
export const webPageUrlOf = (config: DesktopConfig, path: string): string =>
  new URL(path, config.webUrl).href

export const signInUrlOf = (config: DesktopConfig): string => webPageUrlOf(config, SIGN_IN_PATH)

/**
 * One half without the other counts as no client at all.
 */
export const googleDesktopClientOf = (config: DesktopConfig): GoogleDesktopClient | undefined => {
  const { googleDesktopClientId: clientId, googleDesktopClientSecret: clientSecret } = config
  return clientId && clientSecret ? { clientId, clientSecret } : undefined
}
