import { useState } from 'react'
import { Outlet } from 'react-router'

import { UpdateGate } from '../../account/update-gate/index.ts'
import { openWebPage, requireDesktopBridge } from '../../foundation/desktop/index.ts'
import { APP_PATHS } from '../../foundation/locale/index.ts'

export function UpdateGateRoute() {
  const [updates] = useState(() => requireDesktopBridge().updates)
  return (
    <UpdateGate updates={updates} openDownloadPage={() => openWebPage(APP_PATHS.download)}>
      <Outlet />
    </UpdateGate>
  )
}
