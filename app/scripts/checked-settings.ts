import { type Plugin, runnerImport } from 'vite'

type BuildEnvironmentModule = {
  parseBuildEnvironment: (values: Record<string, unknown>) => unknown
}

/** A mistyped setting ends the build here; in the built page it would end the start. */
export function checkedSettings(buildEnvironmentModule: string): Plugin {
  return {
    name: 'kavrix-checked-settings',
    apply: 'build',
    async configResolved({ env }) {
      const { module } = await runnerImport<BuildEnvironmentModule>(buildEnvironmentModule)
      module.parseBuildEnvironment(env)
    },
  }
}
