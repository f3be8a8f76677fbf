import { SettingsConnectionsPage } from '../../account/settings/index.ts'
import { ConnectionsSettings } from '../../publishing/connections/index.ts'

export function ConnectionsRoute() {
  return (
    <SettingsConnectionsPage>
      <ConnectionsSettings isTitleInTopBar />
    </SettingsConnectionsPage>
  )
}
