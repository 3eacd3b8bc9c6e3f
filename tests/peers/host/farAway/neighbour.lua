return "next door"
