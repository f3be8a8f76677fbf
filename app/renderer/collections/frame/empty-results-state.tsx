import { useTranslation } from 'react-i18next'

import { Spinner } from '../../design-system/index.ts'

export function EmptyResultsState({ isBuilding }: { isBuilding: boolean }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'empty' })
  const state = isBuilding ? 'analyzing' : 'nothing'
  return (
    <div className="m-auto flex max-w-xs flex-col items-center gap-1.5 p-6 text-center">
      {isBuilding ? (
        <Spinner size="lg" intent="main" className="mb-3" />
      ) : (
        <img alt="" src="/images/icons/empty-state-video.svg" className="mb-2 size-24" />
      )}
      <h2 className="text-headline-2">{t(`${state}_title`)}</h2>
      <p className="text-body-2 text-on-surface-muted">{t(`${state}_body`)}</p>
    </div>
  )
}
