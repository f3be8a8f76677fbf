import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'

/** Says why a file that was dropped during a run is not taken, as the plus button does. */
export function useEditingNotice(): () => void {
  const { t } = useTranslation('assistant')
  return () => void showToast({ status: 'info', title: t('composer.attach_while_editing') })
}
