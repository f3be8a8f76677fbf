/*
 * Returns a function that shows a toast for a failed upload, with a text chosen by the class of
 * its error code, so codes of one class share their wording.
 */
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { classifyUploadErrorCode } from '../../uploads/index.ts'

const FAILURE_KEYS = {
  'unsupported-type': 'unsupported_type',
  unreadable: 'unreadable',
  'too-large': 'too_large',
  retryable: 'retryable',
} as const

export function useUploadFailureToast(): (name: string, code: string) => void {
  const { t } = useTranslation('assistant')
  return (name, code) => {
    const key = FAILURE_KEYS[classifyUploadErrorCode(code)]
    showToast({ status: 'danger', title: t(`resources.upload_failed.${key}`, { name }) })
  }
}
