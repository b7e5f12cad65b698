import { AlertEngineService as a } from '.'
import { checkCalls, row } from '../testing/check-calls'

const alert = { data: {} } as never

checkCalls('AlertEngineService', a, [
  row(a.getScripAlerts, [], 'GET alerts/1/v2/alerts/getUserAlerts/A%26B'),
  row(a.setScripAlert, [alert], 'POST alerts/1/v2/alerts/setScripAlert', alert),
  row(a.updateScripAlert, [alert], 'PUT alerts/1/v2/alerts/setScripAlert', alert),
  row(a.deleteAlert, [7], 'DELETE alerts/1/v1/alerts/setScripAlert/A%26B/7'),
  row(a.deleteAllAlert, [alert], 'POST alerts/1/v2/alerts/deleteScripAlert', alert),
])
