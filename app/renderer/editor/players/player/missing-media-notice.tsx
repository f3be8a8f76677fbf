import { useTranslation } from 'react-i18next'

import { AlertBanner } from '../../../design-system/index.ts'

/** Says how many files left their clips blank, if any did. */
export function MissingMediaNotice({ assetIds }: { assetIds: readonly string[] }) {
  const { t } = useTranslation('native-editor')
  if (assetIds.length === 0) return null
  return (
    <AlertBanner intent="alert">
      {t('document_player.missing_media', { count: assetIds.length })}
    </AlertBanner>
  )
}
