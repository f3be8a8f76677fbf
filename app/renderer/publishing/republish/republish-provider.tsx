import { lazy, type ReactNode, Suspense, useCallback, useState } from 'react'

import { OfferRepublishContext } from '../../features/connections/index.ts'
import type { SocialNetwork } from '../../foundation/api/index.ts'

const RepublishDialog = lazy(async () => ({
  default: (await import('./republish-dialog.tsx')).RepublishDialog,
}))

/** Offers a network's failed posts again, wherever that network has just been connected. */
export function RepublishProvider({ children }: { children: ReactNode }) {
  const [offer, setOffer] = useState<{ id: string; network: SocialNetwork; isOpen: boolean }>()
  const offerRepublish = useCallback(
    (network: SocialNetwork) => setOffer({ id: crypto.randomUUID(), network, isOpen: true }),
    [],
  )
  return (
    <OfferRepublishContext value={offerRepublish}>
      {children}
      {offer && (
        <Suspense>
          <RepublishDialog
            key={offer.id}
            network={offer.network}
            isOffered={offer.isOpen}
            onClose={() => setOffer({ ...offer, isOpen: false })}
          />
        </Suspense>
      )}
    </OfferRepublishContext>
  )
}
