import { HouseIcon, RotateCwIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'

import { Button } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { CollectionLoadingPage, UnavailablePage } from '../frame/index.ts'
import { useCollectionLoad } from '../screen/index.ts'
import { WorkspacePage } from './workspace-page.tsx'

export function CollectionRoute() {
  const { collectionId = '' } = useParams()
  return <CollectionView key={collectionId} collectionId={collectionId} />
}

function CollectionView({ collectionId }: { collectionId: string }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'unavailable' })
  const { home } = useAppPaths()
  const load = useCollectionLoad(collectionId)
  switch (load.status) {
    case 'loading':
      return <CollectionLoadingPage />
    case 'ready':
      return <WorkspacePage collection={load.collection} projects={load.projects} />
    case 'missing':
      return (
        <UnavailablePage
          title={t('not_found_title')}
          description={t('not_found_body')}
          testId="collection-not-found"
        >
          <Button asChild>
            <Link to={home}>
              <HouseIcon aria-hidden />
              {t('home')}
            </Link>
          </Button>
        </UnavailablePage>
      )
    case 'failed':
      return (
        <UnavailablePage
          title={t('load_failed_title')}
          description={t('load_failed_body')}
          testId="collection-load-failed"
        >
          <Button onClick={load.retry}>
            <RotateCwIcon aria-hidden />
            {t('try_again')}
          </Button>
        </UnavailablePage>
      )
  }
}
