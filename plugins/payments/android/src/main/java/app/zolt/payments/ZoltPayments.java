package app.zolt.payments;

import android.content.Intent;
import androidx.activity.result.ActivityResult;
import com.getcapacitor.JSObject;
import com.getcapacitor.Logger;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.razorpay.Checkout;
import com.razorpay.CheckoutActivity;
import com.razorpay.PaymentData;
import com.razorpay.PaymentResultWithDataListener;
import org.json.JSONException;

@CapacitorPlugin(name = "ZoltPayments")
public class ZoltPayments extends Plugin {

    /** Resolves with the provider's named values, and rejects when the payment fails or the user cancels it. */
    @PluginMethod
    public void checkout(PluginCall call) {
        Intent checkout = new Intent(getActivity(), CheckoutActivity.class);
        checkout.putExtra("OPTIONS", call.getData().toString());
        checkout.putExtra("FRAMEWORK", "capacitor");
        startActivityForResult(call, checkout, "closed");
    }

    @ActivityCallback
    private void closed(PluginCall call, ActivityResult result) {
        // Android may have ended the app meanwhile; then nobody waits for the answer.
        if (call == null) return;
        // The system may close the checkout without an answer. The app must not wait for one then.
        if (result.getData() == null) {
            call.reject("The checkout gave no answer", "TimeoutError");
            return;
        }
        PaymentResultWithDataListener outcome = new PaymentResultWithDataListener() {
            @Override
            public void onPaymentSuccess(String paymentId, PaymentData payment) {
                call.resolve(valuesOf(paymentId, payment));
            }

            @Override
            public void onPaymentError(int code, String text, PaymentData payment) {
                call.reject(text, String.valueOf(code));
            }
        };
        Checkout.handleActivityResult(
            getActivity(),
            Checkout.RZP_REQUEST_CODE,
            result.getResultCode(),
            result.getData(),
            outcome,
            (wallet, payment) -> call.reject("Not paid: " + wallet)
        );
    }

    private static JSObject valuesOf(String paymentId, PaymentData payment) {
        try {
            if (payment != null && payment.getData() != null) return JSObject.fromJSONObject(payment.getData());
        } catch (JSONException e) {
            Logger.error("The provider's values cannot be read", e);
        }
        // The payment was made all the same.
        return new JSObject().put("razorpay_payment_id", paymentId);
    }
}
