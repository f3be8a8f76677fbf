export {
  configureEngine,
  engineConfiguration,
  setStaticAssetsBase,
  staticAssetUrl,
} from './engine-configuration.ts'
