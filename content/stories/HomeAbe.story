== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Abe: [e=smile]Good evening. What is six times six? ...Take your coat off first. @AbeG
== LongTimeNoSee
Abe: [e=smile]I kept your question open. The owls have an answer. It is wrong. @AbeL
== Settled
Abe: [e=neutral]A well-lit room. Now we can see what we don't know. @AbeS
== Tap1
Abe: [e=neutral]Take your time. ...I meant it. ...Still. @Abe1
== Tap2
Abe: [e=worried]The third owl has started on fractions. She halves mice. @Abe2
== Tap3
Abe: [e=neutral]A wrong answer is a right answer to something else. We'll find it. @Abe3
== TapFriend
Abe: [e=smile]You asked why. In twenty years, that is four times. @AbeF
== Wait1
Abe: [e=closed]I am waiting for an answer. I forget whose. @AbeW
== Late
Abe: [e=smile]It is late. That is a statement. Why is a question. @AbeN
== Winter
Abe: [e=neutral]The ink froze. We did today's lesson aloud. @AbeI
== Birthday
Abe: [e=laugh]One more than last year. You see? You can add. @AbeB
== Inbox
Abe: [e=smile]You have letters. Read them twice. I'll wait. @AbeM
