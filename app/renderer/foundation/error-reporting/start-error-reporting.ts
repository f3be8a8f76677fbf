import { readBuildEnv } from '../configuration/index.ts'
import { setErrorService } from './report-error.ts'

export type ErrorReportingOptions = {
  /** The error-reporting service's project address; without one reports stay in the console. */
  address?: string
  /** Traces are named after the pattern of a path's route. */
  routePatternOf: (path: string) => string
}

export async function startErrorReporting({
  address = readBuildEnv('VITE_ERROR_REPORT_DSN'),
  routePatternOf,
}: ErrorReportingOptions): Promise<void> {
  if (!address) return
  try {
    const { createErrorService } = await import('./error-service.ts')
    setErrorService(createErrorService({ address, routePatternOf }))
  } catch (error) {
    // The page must start without it.
    console.warn('Error reporting could not start', error)
  }
}
