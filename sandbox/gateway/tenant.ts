import type { Client } from '../accounts/client'

/** The broker's number, in addresses, in the logins of the sockets and in every document. */
export const TENANT = '1'

/** The owner of a client's documents. */
export const syncId = ({ userId }: Client): string => `${userId}_${TENANT}`
