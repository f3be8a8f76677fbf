import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { keepFocusWithin, ResponsiveDialog } from '../../design-system/index.ts'
import { type SocialNetwork, useDomain } from '../../foundation/api/index.ts'
import { republishableQueryKey } from '../../foundation/live-events/index.ts'
import { RepublishRow } from './republish-row.tsx'

export type RepublishDialogProps = {
  network: SocialNetwork
  isOffered: boolean
  onClose: () => void
}

export function RepublishDialog({ network, isOffered, onClose }: RepublishDialogProps) {
  const { t } = useTranslation('shared', { keyPrefix: 'republish' })
  const { domain } = useDomain()
  const { data: publications = [], isFetchedAfterMount } = useQuery({
    queryKey: [...republishableQueryKey, network],
    queryFn: () => domain.getCalendarContext().getRepublishablePublications(network),
    enabled: isOffered,
    staleTime: 0,
  })
  return (
    <ResponsiveDialog
      open={isOffered && isFetchedAfterMount && publications.length > 0}
      onOpenChange={onClose}
      contentSize="md"
      raiseAboveModal
      nested
      title={t('title')}
      closeButtonAriaLabel={t('close')}
    >
      <p aria-hidden className="pr-10 text-headline-2 font-semibold">
        {t('title')}
      </p>
      <p className="mt-1 text-body-2 text-on-surface-muted">
        {t('description', { count: publications.length })}
      </p>
      <ul
        ref={keepFocusWithin}
        className="-mx-1 mt-3 max-h-[60dvh] divide-y divide-outline overflow-y-auto px-1"
      >
        {publications.map((publication) => (
          <RepublishRow key={publication.id} publication={publication} />
        ))}
      </ul>
    </ResponsiveDialog>
  )
}
