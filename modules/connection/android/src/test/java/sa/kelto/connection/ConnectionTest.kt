package sa.kelto.connection

import android.content.pm.ApplicationInfo.FLAG_DEBUGGABLE
import android.os.SystemClock
import com.facebook.react.modules.network.CookieJarContainer
import com.facebook.react.modules.network.OkHttpClientProvider
import java.net.InetAddress
import java.net.ServerSocket
import java.net.Socket
import java.net.UnknownHostException
import java.util.concurrent.TimeUnit.MILLISECONDS
import java.util.concurrent.TimeUnit.SECONDS
import kotlin.concurrent.thread
import okhttp3.ConnectionPool
import okhttp3.Cookie
import okhttp3.CookieJar
import okhttp3.Dns
import okhttp3.HttpUrl
import okhttp3.OkHttpClient
import okhttp3.Protocol
import okhttp3.Request
import okhttp3.internal.connection.RealConnectionPool
import okhttp3.mockwebserver.MockResponse
import okhttp3.mockwebserver.MockWebServer
import org.junit.After
import org.junit.Assert.assertEquals
import org.junit.Assert.assertNull
import org.junit.Assert.assertThrows
import org.junit.Assert.assertTrue
import org.junit.Before
import org.junit.Test
import org.junit.runner.RunWith
import org.robolectric.RobolectricTestRunner
import org.robolectric.RuntimeEnvironment
import org.robolectric.annotation.Config

@RunWith(RobolectricTestRunner::class)
@Config(sdk = [35], manifest = Config.NONE)
class ConnectionTest {
  private val app = RuntimeEnvironment.getApplication()
  private val server = MockWebServer().apply { protocols = listOf(Protocol.H2_PRIOR_KNOWLEDGE) }
  private lateinit var road: Road

  @Before
  fun startApp() {
    for (listener in ConnectionPackage().createApplicationLifecycleListeners(app)) listener.onCreate(app)
    repeat(2) { server.enqueue(MockResponse()) }
    server.start()
    road = Road(server.port)
  }

  @After
  fun endApp() {
    OkHttpClientProvider.setOkHttpClientFactory(null)
    server.shutdown()
  }

  /** A client made in the way in which React Native and Expo make theirs. */
  private fun client(): OkHttpClient =
    OkHttpClientProvider.createClient(app).newBuilder().protocols(server.protocols).build()

  private fun OkHttpClient.ask() =
    newCall(Request.Builder().url("http://localhost:${road.port}").build()).execute().use { assertEquals(200, it.code) }

  @Test(timeout = 20_000)
  fun `a request after a dead zone gets through, past the connection from before`() {
    val client = client()
    assertEquals(15_000, client.pingIntervalMillis)
    val hasty = client.newBuilder().pingInterval(100, MILLISECONDS).build()
    hasty.ask()
    road.deadZone()
    hasty.ask()
  }

  @Test
  fun `a request that nobody ends is over after 40 seconds, but none of a debug build`() {
    for ((flags, limitMs) in listOf(0 to 40_000, FLAG_DEBUGGABLE to 0)) {
      app.applicationInfo.flags = flags
      assertEquals(limitMs, client().callTimeoutMillis)
    }
  }

  @Test
  fun `a request without a network fails 0,1 s late, since Expo would miss a failure that comes at once`() {
    val noNetwork = object : Dns {
      override fun lookup(hostname: String) = throw UnknownHostException(hostname)
    }
    val offline = client().newBuilder().dns(noNetwork).build()
    val start = SystemClock.uptimeMillis()
    assertThrows(UnknownHostException::class.java) { offline.ask() }
    assertEquals(start + 100, SystemClock.uptimeMillis())
  }

  @Test
  fun `no request looks for cookies in the browser's jar, which React Native and Expo put in`() {
    val client = client()
    (client.cookieJar as CookieJarContainer).setCookieJar(object : CookieJar {
      override fun loadForRequest(url: HttpUrl) = listOfNotNull(Cookie.parse(url, "left=behind"))
      override fun saveFromResponse(url: HttpUrl, cookies: List<Cookie>) = Unit
    })
    client.ask()
    assertNull(server.takeRequest().getHeader("Cookie"))
  }

  @Test
  fun `a host's IPv6 addresses, which lead nowhere in some networks, are tried last`() {
    assertTrue(client().dns is Ipv6Last)
    val (six, otherSix, four, otherFour) =
      listOf("2001:db8::2", "2001:db8::1", "192.0.2.2", "192.0.2.1").map(InetAddress::getByName)
    val phone = object : Dns {
      override fun lookup(hostname: String) = listOf(six, four, otherSix, otherFour)
    }
    assertEquals(listOf(four, otherFour, six, otherSix), Ipv6Last(phone).lookup("platform.example"))
  }

  @Test
  fun `an unused connection is dropped after 20 seconds, and its pings with it`() {
    val client = client()
    client.ask()
    val now = System.nanoTime()
    val pool = client.connectionPool
    // The clean-up is called by hand, since OkHttp's own clock can't be set.
    val cleaner = ConnectionPool::class.java.getMethod("getDelegate\$okhttp").invoke(pool) as RealConnectionPool
    for ((seconds, left) in listOf(19L to 1, 21L to 0)) {
      cleaner.cleanup(now + SECONDS.toNanos(seconds))
      assertEquals(left, pool.connectionCount())
    }
  }
}

/** Between phone and server. After a dead zone nothing passes on the connections from before, and neither end is told. */
private class Road(private val server: Int) {
  private val entry = ServerSocket(0)
  val port get() = entry.localPort

  @Volatile
  private var deadZones = 0

  init {
    thread(isDaemon = true) {
      while (true) {
        val phone = entry.accept()
        val far = Socket("localhost", server)
        carry(phone, far)
        carry(far, phone)
      }
    }
  }

  fun deadZone() {
    deadZones += 1
  }

  private fun carry(from: Socket, to: Socket) {
    val passed = deadZones
    thread(isDaemon = true) {
      val bytes = ByteArray(8192)
      while (true) {
        val count = from.getInputStream().read(bytes)
        if (count < 0) break
        if (deadZones == passed) to.getOutputStream().write(bytes, 0, count)
      }
    }
  }
}
