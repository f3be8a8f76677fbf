import { z } from 'zod'

import { type BuildValues, emptyAsMissing } from './build-values.ts'

const addressOr = (usual: string) => z.preprocess(emptyAsMissing, z.url().default(usual))

const outsideAddressesSchema = z.object({
  minimumVersionUrl: addressOr('https://storage.localhost:47600/desktop/minimum-version.json'),
  updateFeedUrl: z.preprocess(emptyAsMissing, z.url().optional()),
  codeHostUrl: addressOr('https://api.github.com'),
  googleAuthorizationUrl: addressOr('https://accounts.google.com/o/oauth2/v2/auth'),
  googleTokenUrl: addressOr('https://oauth2.googleapis.com/token'),
})

/** Servers that the main process itself asks. A build for tests names servers of its own. */
export type OutsideAddresses = z.output<typeof outsideAddressesSchema>

export const outsideAddresses = (values: BuildValues): OutsideAddresses =>
  outsideAddressesSchema.parse(values)
