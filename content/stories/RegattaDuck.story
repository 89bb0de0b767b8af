== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND canal in 1
> UILAYER Round
The first mark is a duck. Every boat has to go round it once. @rd01
> ACTOR Max POS=Left EXPRESSION=laugh
Max: Left! Left! No, the song goes left! You row right! @rd02
Max sings one song and rows another. The boat does both. @rd03
> ACTOR Ost POS=Right EXPRESSION=surprised
Ost: The duck is moving! Somebody tell it that it's a buoy! @rd04
Max: [e=surprised]It's going round us! @rd05
Ost: [e=smile]Then we are the buoy! I always wanted to be useful! @rd06
An umbrella floats by. Ostin shakes hands with the handle. @rd07
Max: [e=worried]Is that stopping? Are we stopping? @rd08
Ost: We are greeting! @rd09
* Follow the duck @rd10
    You follow the duck. The duck follows you. After an hour, nobody is ahead. @rd11
    Max: [e=laugh]Best round ever! @rd12
* Let the duck pass @rd13
    You raise the oars. The duck passes, looks at everybody, and waits. @rd14
    Ost: [e=worried]It's waiting for us! That's against the rules! @rd15
In the end the duck gets tired and sits down in the boat. @rd16
Max: [e=think]Does that count? @rd17
Ost: [e=laugh]As a passenger! Passengers slow us down! @rd18
You are in last place. Max sings quietly now, and in time. @rd19
