// What nearly every room includes, compiled once.
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "dots.h"
#include "goods.h"
#include "lists.h"
#include "world.h"
