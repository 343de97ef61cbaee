package com.google.gson

class JsonParseException : Exception()
class Gson {
    fun toJson(value: Any) = ""
    fun <T> fromJson(text: String, type: Class<T>): T = TODO()
}
class GsonBuilder {
    fun serializeSpecialFloatingPointValues() = this
    fun create() = Gson()
}
