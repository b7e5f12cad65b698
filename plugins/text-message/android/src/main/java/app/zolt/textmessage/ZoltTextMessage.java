package app.zolt.textmessage;

import android.app.Activity;
import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import androidx.activity.result.ActivityResult;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.google.android.gms.auth.api.phone.SmsRetriever;

/** The system waits for a message with a code, shows it and asks whether the app may read it. */
@CapacitorPlugin(name = "ZoltTextMessage")
public class ZoltTextMessage extends Plugin {

    private BroadcastReceiver receiver;
    private PluginCall waiting;

    /** Resolves with the text of the next message, and rejects when none comes or the user refuses. */
    @PluginMethod
    public void next(PluginCall call) {
        getActivity().runOnUiThread(() -> {
            refuse("Another message is awaited");
            waiting = call;
            receiver = new BroadcastReceiver() {
                @Override
                public void onReceive(Context context, Intent intent) {
                    ask(intent);
                }
            };
            // Only the system's service holds this permission, so no other app can send a false code.
            ContextCompat.registerReceiver(
                getContext(),
                receiver,
                new IntentFilter(SmsRetriever.SMS_RETRIEVED_ACTION),
                SmsRetriever.SEND_PERMISSION,
                null,
                ContextCompat.RECEIVER_EXPORTED
            );
            SmsRetriever.getClient(getActivity())
                .startSmsUserConsent(null)
                .addOnFailureListener((error) -> {
                    if (waiting == call) refuse(error.getMessage());
                });
        });
    }

    private void ask(Intent intent) {
        Intent question = intent.getParcelableExtra(SmsRetriever.EXTRA_CONSENT_INTENT);
        PluginCall call = waiting;
        // After five minutes the service reports that none has come.
        if (question == null || call == null) {
            refuse("No message has come");
            return;
        }
        end();
        startActivityForResult(call, question, "answered");
    }

    @ActivityCallback
    private void answered(PluginCall call, ActivityResult result) {
        if (call == null) return;
        Intent answer = result.getData();
        if (result.getResultCode() == Activity.RESULT_OK && answer != null) {
            call.resolve(new JSObject().put("text", answer.getStringExtra(SmsRetriever.EXTRA_SMS_MESSAGE)));
        } else {
            call.reject("Permission denied");
        }
    }

    private void refuse(String reason) {
        if (waiting != null) waiting.reject(reason);
        end();
    }

    private void end() {
        if (receiver != null) getContext().unregisterReceiver(receiver);
        receiver = null;
        waiting = null;
    }

    @Override
    protected void handleOnDestroy() {
        end();
    }
}
