package sa.kelto.tracking

import java.io.File
import org.json.JSONObject
import org.junit.jupiter.api.Assertions.assertEquals

/**
 * Compares what JavaScript is given with `contract/<name>.json`, which the app's own tests read as well. After a
 * change that is meant, run `npm run kotlin -- -Dcontract=write`.
 */
fun assertContract(name: String, answers: Map<String, Any?>) {
  val file = File("../tracking/contract/$name.json")
  val given = JSONObject(answers).toString(2)
  if (System.getProperty("contract") == "write") file.writeText("$given\n")
  assertEquals(JSONObject(file.readText()).toString(2), given)
}
