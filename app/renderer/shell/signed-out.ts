import { showToast } from '../design-system/index.ts'
import { getI18n } from '../foundation/locale/index.ts'

/**
 * The session is gone, so the reloaded page starts at the sign-in screen. Work that would be lost may
 * keep it from reloading: the notice then says why nothing works any more.
 */
export function startAgainSignedOut(reload = () => window.location.reload()): void {
  const { t } = getI18n()
  showToast(
    {
      status: 'alert',
      title: t('shared:signed_out.title'),
      description: t('shared:signed_out.description'),
      action: { label: t('shared:signed_out.action'), onClick: () => startAgainSignedOut(reload) },
    },
    { duration: Infinity },
  )
  reload()
}
