/*
 * Turns whatever an import threw into a translated toast. `importFailureMessage` picks a key and
 * its values from the error's code and details, and the hook translates and shows them. Errors of
 * another kind and codes without a message of their own get the generic text.
 */
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { SocialImportError } from '../../../foundation/api/index.ts'

/**
 * Fills the limit in the message when the error's details do not name one.
 */
export const DEFAULT_MAX_CONCURRENT_IMPORTS = 3

export const IMPORT_FAILURE_MESSAGES = {
  VOD_NOT_READY: 'assistant:import_failure.vod_not_ready',
  VOD_RESTRICTED: 'assistant:import_failure.vod_restricted',
  VOD_NOT_FOUND: 'assistant:import_failure.vod_not_found',
  TOO_LONG: 'assistant:import_failure.too_long',
  TOO_LARGE: 'assistant:import_failure.too_large',
  NOT_IMPORTABLE: 'assistant:import_failure.not_importable',
  TOO_MANY_IMPORTS: 'assistant:import_failure.too_many_imports',
  INVALID_RANGE: 'assistant:import_failure.invalid_range',
  GENERIC: 'assistant:import_failure.generic',
} as const

/**
 * `Object.hasOwn` ignores inherited names, so a code such as "toString" does not pass as known.
 * The result also narrows the code, which makes the later lookup type-check.
 */
const hasMessage = (code: string): code is keyof typeof IMPORT_FAILURE_MESSAGES =>
  Object.hasOwn(IMPORT_FAILURE_MESSAGES, code)

function importFailureMessage(error: unknown) {
  if (!(error instanceof SocialImportError) || !hasMessage(error.code)) {
    return { key: IMPORT_FAILURE_MESSAGES.GENERIC, values: {} }
  }
  const { retryAfterSeconds, maxConcurrent = DEFAULT_MAX_CONCURRENT_IMPORTS } = error.details
  // Rounds up and shows at least one minute: 61 seconds give 2, and 0 seconds give 1. Without a
  // waiting time the plain message is used.
  if (error.code === 'VOD_NOT_READY' && retryAfterSeconds !== undefined) {
    const minutes = Math.max(1, Math.ceil(retryAfterSeconds / 60))
    return { key: 'assistant:import_failure.vod_not_ready_in' as const, values: { minutes } }
  }
  // The limit is passed for each of these codes, though a text without a place for it simply
  // ignores it.
  return { key: IMPORT_FAILURE_MESSAGES[error.code], values: { maxConcurrent } }
}

export function useImportFailureToast(): (error: unknown) => void {
  const { t } = useTranslation()
  return (error) => {
    const { key, values } = importFailureMessage(error)
    showToast({ status: 'danger', title: t(key, values) })
  }
}
