import { createContext } from 'react'

import type { SocialNetwork } from '../../foundation/api/index.ts'

/** Offers to send again the posts that failed for want of a connection; publishing provides it. */
export const OfferRepublishContext = createContext<(network: SocialNetwork) => void>(() => {})
