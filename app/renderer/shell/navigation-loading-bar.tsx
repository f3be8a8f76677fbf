import { useNavigation } from 'react-router'

import { ProgressBar } from '../design-system/index.ts'

/** Shows at the top edge that the next page is being loaded; a page that comes at once needs no bar. */
export function NavigationLoadingBar() {
  const { state } = useNavigation()
  if (state !== 'loading') return null
  return (
    <ProgressBar
      shape="square"
      className="fixed inset-x-0 top-0 z-sticky transition-opacity delay-150 duration-150 *:h-1 starting:opacity-0"
    />
  )
}
