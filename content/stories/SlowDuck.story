// A short film, and who watches it. ./run gallery Chapter plays it.
== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND canal in 0.5
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> UILAYER Film
> ACTOR Max POS=Center EXPRESSION=laugh
Max: I filmed a duck! @sd01
Max: [e=smug]It is four seconds long. People have watched longer ducks. @sd02
> UILAYER Film HIDE
> LAMPTOK NAME=UI/LampTokMax LIKES=411 COMMENTERS=12 BOOKMARKS=3 FOLLOWERS=9 HEARTS=true
Max: The letter was there first. The duck had the inside lane. @sd03
> LAMPTOK LIKES=2 TIME=1
> LAMPTOK COMMENTS DELAY=1 DELAYMAX=1.8
Nedrick\: I know that duck, it was early, @sd04
Colby\: This bend is not on my map. @sd05
Pip\: The reeds need curtains. @sd06
Percival\: Letters have right of way. I wrote that. @sd07
Casper\: I watched it twice. Nobody noticed. @sd08
> LAMPTOK COMMENTS CLOSE HEARTS=false
Max: Somebody has watched it ninety times. No name. No picture. @sd09
> WAIT 0.6
Max: And my screen is wet. @sd10
> LAMPTOK CLOSE
Max: [e=smile]A true fan. @sd11
