const HOST_MAPPING = '--host-mapping='
const TRUSTED_CERTIFICATE = '--trusted-certificate='

export type DevelopmentSwitches = {
  hostMappings: Record<string, string>
  trustedCertificateKeys: string[]
}

const valuesOf = (args: readonly string[], name: string): string[] =>
  args
    .filter((argument) => argument.startsWith(name))
    .map((argument) => argument.slice(name.length))

/**
 * A service on this computer gets its port at each start: `--host-mapping=HOST:PORT=ADDRESS:PORT`
 * leads the page there, and `--trusted-certificate=KEY` makes it trust the service's certificate.
 */
export const developmentSwitchesOf = (args: readonly string[]): DevelopmentSwitches => ({
  hostMappings: Object.fromEntries(
    valuesOf(args, HOST_MAPPING).map((mapping) => {
      const [from = '', to = ''] = mapping.split('=')
      return [from, to]
    }),
  ),
  trustedCertificateKeys: valuesOf(args, TRUSTED_CERTIFICATE),
})
