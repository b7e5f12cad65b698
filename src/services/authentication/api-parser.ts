// Everything behind the name clsAPIParser: the bodies of the authentication calls.

export * from './login-requests'
export * from './credential-requests'
