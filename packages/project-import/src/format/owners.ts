/*
 * Pairs kinds of saved record with the fields and custom-data keys they have by themselves, and
 * widens them with what the policy registry adds. An `Owner` holds the fixed half;
 * `acceptedMembersOf` looks up its `policyKey` and merges both halves into one set of members. A
 * clip's owner is built from its type on request, and its style gets a shape of its own.
 */
import type { PolicyRegistry } from './policies/source-policy.ts'
import {
  audioFields,
  clipFields,
  clipKeys,
  clipStyleFields,
  groupFields,
  videoFields,
} from './records/clips.ts'
import {
  documentFields,
  documentKeys,
  layerFields,
  layerKeys,
  libraryFields,
  mediaFields,
  mediaKeys,
  timelineFields,
} from './records/document.ts'
import {
  customData,
  type Fields,
  membersOf,
  number,
  object,
  type ShapeDescriptor,
  type ShapeMembers,
  text,
} from './shape.ts'

/** A record that may carry custom data, and that the policy under `policyKey` extends. */
export type Owner = {
  policyKey: string
  fields: Fields
  keys?: Fields
  /** Members that the reader checks itself. */
  skipped?: readonly string[]
}

export const documentOwner: Owner = {
  policyKey: 'document',
  fields: documentFields,
  keys: documentKeys,
  skipped: ['timeline', 'library'],
}
export const timelineOwner: Owner = {
  policyKey: 'timeline',
  fields: timelineFields,
  skipped: ['layers'],
}
export const libraryOwner: Owner = {
  policyKey: 'library',
  fields: libraryFields,
  skipped: ['media'],
}
export const layerOwner: Owner = {
  policyKey: 'layer',
  fields: layerFields,
  keys: layerKeys,
  skipped: ['clips'],
}
export const mediaOwner: Owner = { policyKey: 'media', fields: mediaFields, keys: mediaKeys }

const OWN_BY_CLIP_TYPE = new Map<string, { fields: Fields; keys?: Fields }>([
  ['audio', { fields: audioFields }],
  ['video', { fields: videoFields }],
  ['CustomGroupClip', { fields: groupFields, keys: { groupRotation: number } }],
  ['FaceClip', { fields: { clipRefId: text } }],
])

/**
 * A type outside the map still gets an owner with the shared clip fields, since spreading
 * undefined adds nothing. `FaceClip` gives the key `clip:FaceClip` and the shared fields plus
 * `clipRefId`.
 */
export function clipOwnerOf(type: string): Owner {
  const own = OWN_BY_CLIP_TYPE.get(type)
  return {
    policyKey: `clip:${type}`,
    fields: { ...clipFields, ...own?.fields },
    keys: { ...clipKeys, ...own?.keys },
    skipped: ['style'],
  }
}

export function clipStyleShapeOf(type: string, registry: PolicyRegistry): ShapeDescriptor {
  const policy = registry.get(`style:${type}`)
  // Without a policy, or with one that has no `source`, only the geometry fields remain.
  return object({ ...clipStyleFields, ...(policy?.source && policy.fields) })
}

export function acceptedMembersOf(owner: Owner, registry: PolicyRegistry): ShapeMembers {
  const entry = registry.get(owner.policyKey)
  // The `source` note is the gate: an entry without it adds neither fields nor custom data.
  const policy = entry?.source ? entry : undefined
  // Later spreads win, so a policy's field replaces the owner's field of the same name, and
  // `customData` comes last so that no field can displace it.
  return membersOf({
    ...owner.fields,
    ...policy?.fields,
    customData: customData({ ...owner.keys, ...policy?.customData }),
  })
}
