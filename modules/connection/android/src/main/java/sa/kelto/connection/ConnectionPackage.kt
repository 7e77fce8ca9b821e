package sa.kelto.connection

import android.app.Application
import android.content.Context
import android.content.pm.ApplicationInfo.FLAG_DEBUGGABLE
import android.os.SystemClock
import com.facebook.react.modules.network.CookieJarContainer
import com.facebook.react.modules.network.OkHttpClientProvider
import expo.modules.core.interfaces.ApplicationLifecycleListener
import expo.modules.core.interfaces.Package
import java.io.IOException
import java.net.Inet6Address
import java.util.concurrent.TimeUnit.SECONDS
import okhttp3.ConnectionPool
import okhttp3.Cookie
import okhttp3.CookieJar
import okhttp3.Dns
import okhttp3.HttpUrl
import okhttp3.Interceptor

/**
 * Makes the app's HTTP clients give up a connection that a dead zone has killed. Without pings they go on sending into
 * it, and every request fails for about as long as the truck was out of reach. Photos are sent by a client of Expo's own,
 * which takes up to a minute to notice, and as long for each IPv6 address that leads nowhere.
 *
 * Expo finds this class by the end of its name, and runs it before any request can be made.
 */
class ConnectionPackage : Package {
  override fun createApplicationLifecycleListeners(context: Context) = listOf(
    object : ApplicationLifecycleListener {
      override fun onCreate(application: Application) = OkHttpClientProvider.setOkHttpClientFactory {
        // This client has no cache, since the one that React Native keeps on disk would outlive the sign-out.
        OkHttpClientProvider.createClientBuilder()
          // A ping must be answered within 15 s, the app's own limit for a request, since on a weak network the answer
          // comes only after the data before it.
          .pingInterval(15, SECONDS)
          // Unused connections are kept for 20 s only, since each ping on them wakes the radio of a parked truck's
          // phone.
          .connectionPool(ConnectionPool(5, 20, SECONDS))
          // OkHttp sends a host five requests at a time, so five that nobody ends would keep all later ones waiting. The
          // app's own limits end at 30 s here, but a debug build also loads its JavaScript, which may take longer.
          .callTimeout(if (application.applicationInfo.flags and FLAG_DEBUGGABLE == 0) 40 else 0, SECONDS)
          .addInterceptor(LateFailures)
          .cookieJar(NoCookies)
          .dns(Ipv6Last())
          .build()
      }
    },
  )
}

/**
 * Holds each failure back for 0.1 s. Expo's `fetch` ignores one that comes before it has noted the request as started, as
 * may happen without a network, and the app would then wait for its whole time limit.
 */
private object LateFailures : Interceptor {
  override fun intercept(chain: Interceptor.Chain) = try {
    chain.proceed(chain.request())
  } catch (failure: IOException) {
    SystemClock.sleep(100)
    throw failure
  }
}

/**
 * Keeps no cookies, since nothing here needs any and Android would load a whole browser to look for them. The app's own
 * requests already ask for none, but those of the sign-in's library don't.
 */
private object NoCookies : CookieJarContainer {
  override fun setCookieJar(cookieJar: CookieJar) = Unit
  override fun removeCookieJar() = Unit
  override fun loadForRequest(url: HttpUrl) = emptyList<Cookie>()
  override fun saveFromResponse(url: HttpUrl, cookies: List<Cookie>) = Unit
}

/**
 * In some networks IPv6 leads nowhere, and Android names those addresses first. OkHttp tries one address after the other,
 * each for longer than the app waits for an answer.
 */
internal class Ipv6Last(private val phone: Dns = Dns.SYSTEM) : Dns {
  override fun lookup(hostname: String) = phone.lookup(hostname).sortedBy { it is Inet6Address }
}
