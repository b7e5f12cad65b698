export { choicesWith, notificationSubscription } from '../../session/push-topics'
