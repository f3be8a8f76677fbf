import { useNavigation } from 'react-router'

import { ProgressBar } from '../design-system/index.ts'

/** Shows at the top edge that the next page is being loaded. */
export function NavigationLoadingBar() {
  const { state } = useNavigation()
  if (state !== 'loading') return null
  return <ProgressBar shape="square" className="fixed inset-x-0 top-0 z-sticky *:h-1" />
}
