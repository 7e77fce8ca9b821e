package androidx.collection;

import java.util.HashMap;

/** In Java, since Kotlin mustn't know whether its values may be null. */
public class ArrayMap<K, V> extends HashMap<K, V> {}
