package app.tavrix.network;

import com.facebook.react.modules.network.NetworkingModule;
import java.io.IOException;
import java.util.concurrent.TimeUnit;
import okhttp3.MediaType;
import okhttp3.Request;
import okhttp3.RequestBody;
import okio.BufferedSink;

/**
 * The body of a request that changes something. When a connection breaks, OkHttp sends the request
 * again by itself, even if the server has already done what it asks for: an operation would be
 * booked twice, and the app would hear of one success. A body that can be sent only once stops
 * that, and the app is told that no response has come. Reading is still repeated.
 */
public final class SendOnce extends RequestBody {
  private final RequestBody body;

  private SendOnce(RequestBody body) {
    this.body = body;
  }

  public static void install() {
    NetworkingModule.setCustomClientBuilder(
        client ->
            client
                // No request has a time limit. Where a mobile connection has died silently, all of them
                // would wait for ever. A slow server still answers the pings; a slow upload delays them.
                .pingInterval(1, TimeUnit.MINUTES)
                .addInterceptor(
                    chain -> {
                      Request request = chain.request();
                      RequestBody body = request.body();
                      if (body == null) return chain.proceed(request);
                      SendOnce once = new SendOnce(body);
                      return chain.proceed(
                          request.newBuilder().method(request.method(), once).build());
                    }));
  }

  @Override
  public boolean isOneShot() {
    return true;
  }

  @Override
  public MediaType contentType() {
    return body.contentType();
  }

  @Override
  public long contentLength() throws IOException {
    return body.contentLength();
  }

  @Override
  public void writeTo(BufferedSink sink) throws IOException {
    body.writeTo(sink);
  }
}
