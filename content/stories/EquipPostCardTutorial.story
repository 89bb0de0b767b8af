== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: This way. The training room has the best lamp. @tp01
> NAVIGATE Training
> ACTOR_POSITION offset=60
> SORT_CHOOSEN
> SELECT_CHOOSEN
> CHECK_POSTCARD_EQUIPPED JumpIfComplete=Worn
Wes: Everybody here carries a postcard. It's good to have somewhere to be from. @tp02
Wes: It goes in here. In the drawer, those with a lock are waiting for somebody else. #press @tp03
> CONTINUE_BY_BUTTON PostCard
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE GenericPostCardSelectView ContinueOnTimeout=3
> WAIT_FOR_VIEWTYPE TrainingView
> VISIBLE true
> INTERACTABLE true
> CHECK_POSTCARD_EQUIPPED JumpIfComplete=Worn
Wes: Later, then. The drawer keeps them dry. @tp05
> SAVE EquipPostCardDone
-> End
== Worn
Wes: That suits the pocket. @tp04
> SAVE EquipPostCardDone
== End
