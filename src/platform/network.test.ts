// @vitest-environment happy-dom
import type { ConnectionStatus } from '@capacitor/network'
import { expect, test, vi } from 'vitest'
import { network } from './network'

const getStatus = vi.hoisted(() => vi.fn<() => Promise<ConnectionStatus>>())
vi.mock('@capacitor/network', () => ({ Network: { getStatus } }))
vi.mock('./runtime', async (original) => ({ ...(await original<object>()), onPhone: true }))

test.each([
  ['a network that Android could not check', 'wifi', true],
  ['no network', 'none', false],
] as const)('whether %s counts as a connection', async (_, connectionType, connected) => {
  getStatus.mockResolvedValue({ connected: false, connectionType })
  expect(await network.status()).toEqual({ connected, kind: connectionType })
})
