/*
 * Chooses the words for a failed connection and shows them in the toast slot that successful
 * connections also use, so the latest outcome replaces the previous one.
 */
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { DesktopYoutubeConnectError, toApiError } from '../../foundation/api/index.ts'

/** A newer outcome takes the place of the one before. */
export const CONNECTION_TOAST = { id: 'social-connection' }

/**
 * Returns the stem of a translation key. The status alone is not enough for 422, where the first
 * error code must match too; other failures end at the general text.
 */
function textOf(failure: unknown) {
  const { status, errors } = toApiError(failure)
  if (status === 422 && errors[0]?.code === 'InstagramAccountNotProfessionalException') {
    return 'instagram_not_professional_error'
  }
  const hasNoChannel =
    failure instanceof DesktopYoutubeConnectError && failure.code === 'no-channel'
  return status === 404 || hasNoChannel ? 'no_channel_error' : 'connect_error'
}

export function useConnectionErrorToast(): (failure: unknown) => void {
  const { t } = useTranslation('settings')
  return (failure) => {
    // The stem serves twice: 'no_channel_error' gives the title, and
    // 'no_channel_error_description' the text below it.
    const text = textOf(failure)
    const title = t(`modal.connections.${text}`)
    const description = t(`modal.connections.${text}_description`)
    showToast({ status: 'error', title, description }, CONNECTION_TOAST)
  }
}
