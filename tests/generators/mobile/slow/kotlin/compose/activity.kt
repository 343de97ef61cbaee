package androidx.activity

open class ComponentActivity { open fun onCreate(savedInstanceState: android.os.Bundle?) {} }
