== Start
> BACKGROUND harbour in 0.5
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> ACTOR Max POS=Center EXPRESSION=laugh
Max: [e=laugh]LA la la! Oh! You heard that? From where? From THERE? @max01
Max: [e=smile]They asked me to stop rowing or to stop singing. They never said which! @max02
* The singing. @max03
    Max: [e=surprised]Really? But without it I row in circles. Listen. Look. Circles! @max04
* The rowing. @max05
    Max: [e=think]Then I'd sing on land. The land has windows. @max06
Max: [e=neutral]The left oar likes a march. The right one likes a waltz. @max07
Max: [e=think]So I sing something in between, and we get there. Late. But together! @max08
Max: [e=smile]You hum. I can see it. You're humming! @max09
Max: [e=laugh]Get in! We need somebody for the waltz! @max10
