import Capacitor
import Razorpay
#if canImport(RazorpayCore)
import RazorpayCore
#endif

@objc(ZoltPayments)
public class ZoltPayments: CAPPlugin, CAPBridgedPlugin, RazorpayPaymentCompletionProtocolWithData {
    public let identifier = "ZoltPayments"
    public let jsName = "ZoltPayments"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "checkout", returnType: CAPPluginReturnPromise)
    ]
    private var call: CAPPluginCall?
    private var provider: RazorpayCheckout?

    /// Resolves with the provider's named values, and rejects when the payment fails or the user cancels it.
    @objc func checkout(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            guard let screen = self.bridge?.viewController, let options = call.options else {
                call.reject("The checkout cannot be shown")
                return
            }
            self.call?.reject("Another checkout was opened")
            self.call = call
            self.provider = RazorpayCheckout.initWithKey(call.getString("key") ?? "", andDelegateWithData: self)
            self.provider?.open(options, displayController: screen)
        }
    }

    public func onPaymentSuccess(_ paymentId: String, andData data: [AnyHashable: Any]?) {
        end { $0.resolve(data as? [String: Any] ?? ["razorpay_payment_id": paymentId]) }
    }

    public func onPaymentError(_ code: Int32, description text: String, andData data: [AnyHashable: Any]?) {
        end { $0.reject(text, String(code)) }
    }

    private func end(_ answer: (CAPPluginCall) -> Void) {
        if let call = call { answer(call) }
        call = nil
        provider = nil
    }
}
